#include "groups/group_confirmation.h"

#include "groups/group_requests.h"

void GroupConfirmationContext::ask(std::string title, std::string question, std::function<void()> onYes) {
    show(true, std::move(title), std::move(question), std::move(onYes));
}
void GroupConfirmationContext::tell(std::string title, std::string words) {
    show(false, std::move(title), std::move(words), [] {});
    groups::run("hideLoadingScreen"); // they lie over the page, and wait for none
}

void GroupConfirmationContext::show(bool isQuestion, std::string title, std::string text, std::function<void()> onYes) {
    const auto confirmation = std::make_shared<GroupConfirmationContext>();
    confirmation->set("isQuestion", isQuestion);
    confirmation->set("title", std::move(title));
    confirmation->set("text", std::move(text));
    confirmation->set("yesCommand", command(std::move(onYes)));
    confirmation->set("noCommand", command([] {}));
    service<IModel>().getRootContext().set("groupConfirmation", confirmation);
    groups::run("showGroupConfirmationPopup");
}
