/*
 * Keeps track of the open lobby tab and tells of it through bindables and an event.
 */
#include "ui/lobby/navigation_context.h"

NavigationContext::NavigationContext(DataBindContext& rootContext) {
    open(HomeScreen);
    struct {
        std::string_view key;
        TabScreens tab;
    } constexpr COMMANDS[]{
        {"gotoShop", ShopScreen}, {"gotoHome", HomeScreen}, {"gotoGroups", GroupScreen}, {"gotoInbox", InboxScreen}};
    for (const auto& [key, tab] : COMMANDS)
        rootContext.set(key, command([navigation = Ref(this), tab] {
                            // The commands are held by the root context, so each checks that this
                            // object still lives.
                            if (navigation) navigation->open(tab);
                        }));
}

void NavigationContext::open(TabScreens tab) {
    // The bindables change first, so that listeners of tabOpened find the new tab in them.
    tabIndex = tab;
    homeScreen = tab == HomeScreen;
    shopScreen = tab == ShopScreen;
    tabOpened(tab);
}
