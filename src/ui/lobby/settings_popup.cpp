/*
 * Shows the settings and carries out what their buttons ask. The popup takes its toggles and its
 * height from the session and the social service each time its content is set, and repaints the
 * login button each frame, so the login callbacks needn't touch any widget. The buttons that lead
 * out are components of their own: two go through openPage(), which looks at the connection first,
 * and the third builds a letter.
 */
#include "ui/lobby/settings_popup.h"

#include "core/application_constants.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/binary.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/popups/popup_managers.h"
#include "ui/popups/small_popups.h"

#include <array>

namespace {

// An empty address opens nothing. Without a connection the player gets a popup instead, provided
// the scene has a SimplePopupManager.
void openPage(std::string_view address) {
    if (service<IConnectionChecker>().hasConnection) {
        if (!address.empty()) engine().urls.open(std::string(address));
    } else if (auto* popups = scene::first<SimplePopupManager>()) {
        popups->showPopup<NoInternetConnectionPopup>();
    }
}

std::string supportLetter() {
    const std::string line(57, '-');
    const std::array<std::pair<std::string_view, std::string>, 7> facts{
        {{"Player id", std::to_string(GameSession::Instance()->GetPlayerId())},
         {"deviceModel", engine().device.model},
         {"deviceName", engine().device.name},
         {"operatingSystem", "Android"},
         {"buildID", std::string(ApplicationConstants::BUILD_NUMBER)},
         {"git_hash", std::string(ApplicationConstants::GIT_COMMIT)},
         {"app version", engine().device.appVersion}}};
    // The blank lines at the top leave the player room to write. Each fact then takes a line of
    // its own, such as "Player id", six spaces and 42, between two rows of dashes.
    std::string letter = concat("\n\n\n\n", line);
    for (const auto& [name, value] : facts) letter += concat('\n', name, "      ", value);
    return letter + concat('\n', line, "\r\nFull of non - escaped chars");
}

}

// The social login

void SettingsFacebookButton::describe(Description<SettingsFacebookButton>& d) {
    d.needs<Button>().needs<Animator>().fields<&SettingsFacebookButton::buttonText, &SettingsFacebookButton::rowText>();
}

// Everything here follows from the flag alone, so SettingsPopup::update() can call it each frame
// and end with the same look.
void SettingsFacebookButton::setState(bool isLoggedIn) {
    get<Sprite>()->picture = resources::picture(isLoggedIn ? "View/Textures/UI/Buttons/Red Buttons/button_red"
                                                           : "View/Textures/UI/Buttons/Orange Buttons/button_orange");
    buttonText->text = isLoggedIn ? "Disconnect" : "Connect";
    // Bytes are divided by 255 to give shares of 1: 0xA8 is 168, about .66.
    buttonText->colour = isLoggedIn ? Colour{1, 1, 1, 1} : Colour{0xA8 / 255.f, 0x48 / 255.f, 0x09 / 255.f, 1};
    buttonText->under = isLoggedIn ? Colour{.42f, .03f, .08f, 1} : Colour{1, .95f, .8f, 1};
    rowText->text = isLoggedIn ? "Progress is saved" : "Save my progress";
    get<Animator>()->setEnabled(!isLoggedIn);
}

// The popup

void SettingsPopup::describe(Description<SettingsPopup>& d) {
    using P = SettingsPopup;
    d.is<BasePopup>().fields<&P::soundToggle, &P::musicToggle, &P::loginFacebookButton, &P::panel, &P::progressRow>();
}

void SettingsPopup::started() {
    loginFacebookButton->addListenerToButton([this] { loginToFacebook(); });
}

void SettingsPopup::setContentData() {
    soundToggle->setOn(GameSession::Instance()->soundsMute());
    musicToggle->setOn(GameSession::Instance()->musicMute());

    constexpr float ROW = 200;
    const bool canLogIn = engine().social.isInitialised();
    // The height changes only when the row is about to appear or go, because this runs at each
    // opening. A panel of 900 without social service becomes 700, and stays so next time as the
    // row is already hidden. The comparison has to come before setActive().
    if (progressRow->isActive() != canLogIn) panel->sizeDelta.y += canLogIn ? ROW : -ROW;
    progressRow->setActive(canLogIn);
}

// The server may take its time to link the account, or fail to: a second tap does what the button says.
void SettingsPopup::update(float) { loginFacebookButton->setState(GameSession::Instance()->isLoggedToFacebook()); }

// The session is asked at the moment of the tap, so the tap does what the account's state calls
// for, whatever was painted last.
void SettingsPopup::loginToFacebook() {
    GameSession& session = *GameSession::Instance();
    if (session.isLoggedToFacebook()) {
        session.logOutFacebook();
        return engine().log.info("[SettingsPopup] Log out from facebook");
    }
    // This callback captures nothing, so it may arrive after the popup has gone.
    session.loginToFacebook([] {
        const bool isLoggedIn = GameSession::Instance()->isLoggedToFacebook();
        engine().log.info(isLoggedIn ? "[SettingsPopup] Logged to facebook" : "[SettingsPopup] Failed to login facebook");
    });
}

// Ways out

void SettingsRateButton::describe(Description<SettingsRateButton>& d) { d.operations<&SettingsRateButton::rate>(); }
void SettingsRateButton::rate() { openPage(ApplicationConstants::MARKET_URL); }

void SettingsCommunityButton::describe(Description<SettingsCommunityButton>& d) {
    d.operations<&SettingsCommunityButton::community>();
}
void SettingsCommunityButton::community() { openPage(ApplicationConstants::COMMUNITY_URL); }

void SettingsSupportButton::describe(Description<SettingsSupportButton>& d) { d.operations<&SettingsSupportButton::support>(); }
void SettingsSupportButton::support() {
    // Both parts are escaped on their own: the letter's spaces and line breaks would otherwise
    // break the link, while the signs that separate subject and body must stay as they are.
    engine().urls.open(concat("mailto:", ApplicationConstants::SUPPORT_ADDRESS, "?subject=", escapeUrl("Support request"),
                              "&body=", escapeUrl(supportLetter())));
}
