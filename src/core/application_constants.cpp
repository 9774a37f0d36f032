#include "core/application_constants.h"
#include "core/build_settings.h"

namespace ApplicationConstants {

constinit const Environment ENV = GetEnvironment(Env::BUILD_ENV);
constinit const std::string_view PRODUCT_NAME = Env::PRODUCT_NAME, BUILD_NUMBER = Env::BUILD_NUMBER, GIT_COMMIT = Env::GIT_COMMIT;
constinit const std::string_view MARKET_URL = Env::MARKET_URL, COMMUNITY_URL = Env::COMMUNITY_URL,
                                 SUPPORT_ADDRESS = Env::SUPPORT_ADDRESS;

}

namespace {
std::string_view choose(const char* development, const char* stage, const char* live) {
    switch (ApplicationConstants::ENV) {
    case Environment::STAGE: return stage;
    case Environment::LIVE: return live;
    default: return development;
    }
}
}

std::string_view EnvironmentLinks::API() { return choose(Env::DEV_API, Env::STAGE_API, Env::LIVE_API); }
std::string_view EnvironmentLinks::TRACKING_SERVER() {
    return choose(Env::DEV_TRACKING, Env::STAGE_TRACKING, Env::LIVE_TRACKING);
}
