#include "desktop.h"
#include "letters.h"
#include "scripted.h"

#include <SDL.h>

#include <cstdio>
#include <cstdlib>

namespace {

std::string withoutControls(std::string_view line) { // a server's words would steer the terminal
    std::string plain;
    while (!line.empty()) {
        std::string_view rest = line;
        const char32_t letter = nextLetter(rest); // '?' for a broken one, which can be a control as it stands
        const bool isControl = (letter < U' ' && letter != U'\n' && letter != U'\t') || (letter >= 0x7f && letter < 0xa0);
        isControl || letter == U'?' ? plain += '?' : plain += line.substr(0, line.size() - rest.size());
        line = rest;
    }
    return plain;
}

struct Console : Log {
    void write(LogLevel level, std::string_view line) override {
        constexpr const char* BEGINNINGS[] = {"", "warning: ", "error: "};
        const bool isWrong = level != LogLevel::INFORMATION && !line.starts_with("<b>"); // marked up: for developers only
        if (isWrong || showsAll)
            std::fprintf(stderr, "%s%s\n", BEGINNINGS[static_cast<int>(level)], withoutControls(line).c_str());
        written(level, line);
    }
    const bool showsAll = std::getenv("LANTERN_LANE_LOG"); // else only what is wrong
};

struct DesktopUrlOpener : UrlOpener {
    explicit DesktopUrlOpener(Log& log) : log(log) {}
    void open(const std::string& address) override {
        for (const std::string_view scheme : {"https://", "http://", "mailto:"})
            if (address.starts_with(scheme)) {
                if (SDL_OpenURL(address.c_str()) != 0) log.warning("no program on this computer opens " + address);
                return;
            }
        log.error("not the address of a page or of a mail: " + address);
    }
    Log& log;
};

struct NoKeyStore : KeyStore {
    std::string read(const std::string&) override { return {}; }
    void write(const std::string&, std::string) override {}
};

// As desktops name them: $XDG_DATA_HOME/lantern-lane, else ~/.local/share/lantern-lane.
std::string userFolder(const char* variable, const char* below) {
    if (const char* folder = std::getenv(variable); folder && *folder == '/') return std::string(folder) + "/lantern-lane";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + below + "/lantern-lane";
}

}

struct DesktopServices::Parts {
    Console log;
    std::unique_ptr<Files> files;
    std::unique_ptr<Preferences> preferences = preferencesIn(*files, log);
    std::unique_ptr<Http> http;
    Device device = desktopDevice(*files);
    NoKeyStore keyStore;
    std::unique_ptr<Reachability> reachability;
    std::unique_ptr<UrlOpener> urls;
    LocalNotifications notifications;
    LocalSocial social;
    LocalAnalytics analytics;
    LocalOffers offers;
    LocalCrashReports crashReports;
    Parts(std::unique_ptr<Files> files, Network network, std::string socialAccount) : files(std::move(files)) {
        social.starts = !socialAccount.empty();
        social.account = std::move(socialAccount);
        if (network == Network::ON) {
            http = curlHttp();
            reachability = desktopReachability();
            urls = std::make_unique<DesktopUrlOpener>(log);
            return;
        }
        if (network == Network::STEPPED)
            http = waitingHttp(curlHttp());
        else
            http = std::make_unique<ScriptedHttp>();
        auto probe = std::make_unique<ScriptedReachability>();
        probe->isUp = network == Network::STEPPED;
        reachability = std::move(probe);
        urls = std::make_unique<ScriptedUrlOpener>();
    }
};

std::unique_ptr<Files> userFiles() {
    return desktopFiles(userFolder("XDG_DATA_HOME", "/.local/share"), userFolder("XDG_CACHE_HOME", "/.cache"));
}

DesktopServices::DesktopServices(std::unique_ptr<Files> files, Network network, std::string socialAccount)
    : parts(std::make_unique<Parts>(std::move(files), network, std::move(socialAccount))) {}
DesktopServices::~DesktopServices() { parts->preferences->save(); }

Services DesktopServices::services() {
    Parts& p = *parts;
    return {*p.files, *p.preferences,  *p.http,  p.device,    p.log,    p.keyStore,    *p.reachability,
            *p.urls,  p.notifications, p.social, p.analytics, p.offers, p.crashReports};
}
