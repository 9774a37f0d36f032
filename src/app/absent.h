// Answers for everything that this game doesn't have yet. Whoever builds the real thing deletes its line here.
#pragma once

#include "core/config_provider.h"
#include "core/server_services.h"
#include "core/tracking.h"

class IGameOfWhalesParametersMaker;
class ISpecialOfferAvailabilityChecker;
class Object;

namespace absent {

std::unique_ptr<IConfigLoader> configLoader();                     // no newer documents
std::unique_ptr<IConnectionChecker> connectionChecker();           // no connection
std::unique_ptr<IFacebookManager> socialLogin();                   // ready at once, nobody logged in
std::unique_ptr<ILevelsDownloader> levelsDownloader();             // ends at once
std::unique_ptr<IGameOfWhalesManager> offersService();             // makes no offers
std::unique_ptr<IQuestUpdateSender> questUpdateSender();           // nobody is in a group
std::unique_ptr<IGameOfWhalesParametersMaker> offersParameters();  // tells it nothing of the player
std::unique_ptr<ISpecialOfferAvailabilityChecker> specialOffers(); // there are none
std::unique_ptr<ITrackingSystem> trackingSystem();                 // events go no further than the log
IClientServerAPI& server(Object& sessionObject);                   // signs in with the player's own file, uploads nothing
void screensAfterLevels(Object& sessionObject);                    // back to the lobby without a word
void registerBoardCommands();                                      // done as soon as they are asked for

}
