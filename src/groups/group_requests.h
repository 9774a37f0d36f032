// Between the data of the groups' screens and the server.
#pragma once

#include "core/app_services.h"
#include "core/player_data.h"
#include "core/time_utils.h"
#include "net/server_command.h"
#include "ui/lobby/navigation_context.h"

namespace groups {

inline std::string ownDeviceId() { return service<IDeviceIdentifierProvider>().getDeviceId(); }
inline void run(std::string_view command, const std::any& argument = {}) {
    service<IModel>().getRootContext().runCommmand(command, argument);
}
inline void reloadUserGroup() { run("groupsNavigationContext.getUserGroupCommand"); }

// What a button or an answer does often replaces the very context it belongs to: that stays until the call has ended.
// Once the context is gone nothing is called.
template <class F> auto guarded(DataContext& context, F call) {
    return [context = Ref(&context), call = std::move(call)](auto&&... arguments) {
        if (!context) return;
        const auto kept = context->shared_from_this();
        call(std::forward<decltype(arguments)>(arguments)...);
    };
}
// Shows the time that is left, in the context that the text belongs to.
template <class F>
void countDown(std::string_view timerKey, int seconds, DataContext& context, Bindable<std::string>& shown, F ended) {
    const auto timer = service<ITimerManager>().scheduleTimer(timerKey, seconds);
    shown = TimeUtils::formatHHMMSS(seconds);
    timer->onTick.add(&context, [&shown](int secondsLeft) { shown = TimeUtils::formatHHMMSS(secondsLeft); });
    timer->onExpire.add(&context, guarded(context, std::move(ended)));
}
template <class C> std::shared_ptr<ICommandContext> commandOf(C& context, void (C::*handler)()) {
    return command(guarded(context, [&context, handler] { (context.*handler)(); }));
}

inline bool isTabOpen() {
    const auto navigation = service<IModel>().getRootContext().getContext<NavigationContext>("navigation");
    return navigation && navigation->tabIndex == NavigationContext::GroupScreen;
}

// Shows it until the result is called; but whoever has asked for it since needs it still: an answer may lead to the next request,
// and one that a lobby was left with comes late.
inline std::function<void()> showLoadingScreen() {
    static int latest = 0;
    run("showLoadingScreen");
    return [own = ++latest] {
        if (own == latest) run("hideLoadingScreen");
    };
}

// The loading screen lies over everything until the answer has come, also when nobody is left to hear it; but what is asked while
// another tab is open, as when the connection is back, holds nobody up. Another answer may make the page anew meanwhile: who must
// hear this one all the same keeps the context in `replied`.
template <class Command, class Failed>
void request(const Command& command, DataContext& context, std::invocable<typename Command::Response&> auto replied,
             Failed failed) {
    const std::function<void()> hideLoadingScreen = isTabOpen() ? showLoadingScreen() : [] {};
    sendCommand(
        command, service<IModel>().getRootContext(),
        [hideLoadingScreen, replied = guarded(context, replied)](typename Command::Response& reply) {
            replied(reply);
            hideLoadingScreen();
        },
        [hideLoadingScreen, failed = guarded(context, failed)](const std::string& error) {
            hideLoadingScreen();
            failed(error);
        });
}

}
