#pragma once

#include "ui/binding/data_bind_context.h"

class NavigationContext : public DataContext { // "navigation": the open tab of the lobby, and the commands that open one
public:
    enum TabScreens { HomeScreen, GroupScreen, InboxScreen, ShopScreen };
    explicit NavigationContext(DataBindContext& rootContext);
    Event<void(TabScreens)> tabOpened; // also the one that was open already
    Bindable<int> tabIndex{*this, "tabIndex"};
    Bindable<bool> homeScreen{*this, "homeScreen"}, shopScreen{*this, "shopScreen"};

private:
    void open(TabScreens tab);
};
