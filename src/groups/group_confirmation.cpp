#include "groups/group_confirmation.h"

#include "groups/group_requests.h"

void GroupConfirmationContext::ask(std::string question, std::function<void()> onYes) {
    const auto confirmation = std::make_shared<GroupConfirmationContext>();
    confirmation->set("text", std::move(question));
    confirmation->set("yesCommand", command(std::move(onYes)));
    confirmation->set("noCommand", command([] {}));
    service<IModel>().getRootContext().set("groupConfirmation", confirmation);
    groups::run("showGroupConfirmationPopup");
}
