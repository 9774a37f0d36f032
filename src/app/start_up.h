// The services of each folder, registered by functions that stand in its start_up.cpp. ServicesInitializer calls them in this
// order. A new service goes into the function of its folder and stage.
#pragma once

#include "core/session.h"

template <class I, class Make> void registerIfAbsent(Make make) {
    IServiceLocator& locator = *GameSession::getServiceLocator();
    if (!locator.hasService<I>()) locator.registerService<I>(make());
}
template <class I, class C> void registerComponentIfAbsent() { // it lives on the session's object
    registerIfAbsent<I>([] { return static_cast<I*>(&GameSession::Instance()->object().template add<C>()); });
}

namespace startUp {

// 1: at once
void core();
void binding();
void wallet();                                        // meta
void offersService();                                 // shop
void serverLink();                                    // net
void tracking();                                      // net
void rooms();                                         // ui/rooms
void configManager(std::function<void()> onAnswered); // net
void boardStatistics();                               // board
void groupQuests();                                   // groups

// 2: the server has answered with newer documents, or not at all. Who has a game already doesn't wait for them
bool isGameSaved(); // meta
void profile();     // meta
void account();     // net
void livesShop();   // meta

// 3 has none: the social network has answered, and signing in begins

// 4: the player is signed in, or plays with the profile of this device
void currentPlayer();     // meta
void shopCatalogue();     // shop; newer documents have mostly come by now
void levelStorage();      // board
void levelProgression();  // meta
void levelDownload();     // net
void levelLoading();      // board
void boosterLocks();      // meta
void offersParameters();  // shop
void walletBar();         // ui/wallet
void rewards();           // meta
void offerAvailability(); // shop
void inbox();             // groups

}
