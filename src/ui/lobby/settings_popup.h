// Sound, music, the social login, and the ways out to the store, the players' page and the support.
#pragma once

#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class SettingsFacebookButton : public Component {
public:
    static void describe(Description<SettingsFacebookButton>& d);
    Ref<Text> buttonText, rowText;
    void addListenerToButton(std::function<void()> action) { get<Button>()->clicked.add(this, std::move(action)); }
    void setState(bool isLoggedIn);
};

class SettingsPopup : public BasePopup {
public:
    static void describe(Description<SettingsPopup>& d);
    Ref<Toggle> soundToggle, musicToggle; // on: muted
    Ref<SettingsFacebookButton> loginFacebookButton;
    Ref<Rect> panel;
    Ref<Object> progressRow; // with the login; where there is no social service the panel is lower by it
    void setContentData() override;

protected:
    void started() override;
    void update(float) override;

private:
    void loginToFacebook();
};

class SettingsRateButton : public Component {
public:
    static void describe(Description<SettingsRateButton>& d);
    void rate();
};
class SettingsCommunityButton : public Component {
public:
    static void describe(Description<SettingsCommunityButton>& d);
    void community();
};
class SettingsSupportButton : public Component { // a letter that already says what the support will ask for
public:
    static void describe(Description<SettingsSupportButton>& d);
    void support();
};
