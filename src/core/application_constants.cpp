/*
 * Copies the build's settings into constants and chooses the server addresses. Each address is put
 * together at the call from ownServer, which starts as the development server in DEV and LOCAL
 * builds and which useServer replaces, so a string fetched earlier doesn't follow a later change.
 */
#include "core/application_constants.h"
#include "core/build_settings.h"

namespace ApplicationConstants {

// Must stay constinit: ownServer below reads ENV while it is itself being initialised.
constinit const Environment ENV = GetEnvironment(Env::BUILD_ENV);
constinit const std::string_view PRODUCT_NAME = Env::PRODUCT_NAME, BUILD_NUMBER = Env::BUILD_NUMBER, GIT_COMMIT = Env::GIT_COMMIT;
constinit const std::string_view MARKET_URL = Env::MARKET_URL, COMMUNITY_URL = Env::COMMUNITY_URL,
                                 SUPPORT_ADDRESS = Env::SUPPORT_ADDRESS;

}

namespace {

std::string ownServer =
    ApplicationConstants::ENV == Environment::DEV || ApplicationConstants::ENV == Environment::LOCAL ? Env::DEV_API : "";

std::string choose(std::string_view pathOfOwn, const char* stage, const char* live) {
    if (!ownServer.empty()) return ownServer + std::string(pathOfOwn);
    return ApplicationConstants::ENV == Environment::STAGE ? stage : live;
}

}

// Trailing slashes go because the paths added in choose begin with one. An empty address leads
// back to the build's servers: stage for STAGE, live for the rest.
void EnvironmentLinks::useServer(std::string address) {
    while (address.ends_with('/')) address.pop_back();
    ownServer = std::move(address);
}
std::string EnvironmentLinks::API() { return choose("", Env::STAGE_API, Env::LIVE_API); }
std::string EnvironmentLinks::TRACKING_SERVER() { return choose("/uploadEvents", Env::STAGE_TRACKING, Env::LIVE_TRACKING); }
std::string EnvironmentLinks::GEO_SERVICE() { return choose("/json", Env::GEO_SERVICE, Env::GEO_SERVICE); }
// With localhost:8080 the name becomes a number, both tests pass and it is returned. Without a
// port, or with a path behind it, the build's host is used.
std::string EnvironmentLinks::HOST_TO_PING() {
    const std::size_t scheme = ownServer.find("://");
    if (scheme == std::string::npos) return Env::HOST_TO_PING;
    std::string host = ownServer.substr(scheme + 3);
    if (host.starts_with("localhost")) host.replace(0, 9, "127.0.0.1");
    const bool isNumber = host.find_first_not_of("0123456789.:") == std::string::npos;
    const bool hasPort = host.find(':') != std::string::npos;
    return isNumber && hasPort ? host : Env::HOST_TO_PING; // looking up a name could take seconds
}
