// The first scene: a picture, until the player is known and the levels are there.
#pragma once

#include "engine/widgets.h"

class RootScene : public Component {
public:
    static void describe(Description<RootScene>& d);
    Ref<Object> uiRoot;   // its widgets show the game's data
    Ref<Button> buttonFB; // the social login, for who isn't logged in; none: the scene has no such button

    void loadMapScene(); // as soon as the player is known, unless the game has to be updated first
    void facebookLogin();

protected:
    void started() override;
    void disabled() override;

private:
    void initRootContext();
    void sendNextTriggerToPreloader();
    void initSceneComponents();
    void onAuthProcessComplete();
    void checkFBButtonStatus();
    void loadTransitionScene();
    bool waitAuthBeforeGotoTransitionScene = false;
};

class PreloaderBar : public Component { // follows the steps of the start, then the levels' download
public:
    static void describe(Description<PreloaderBar>& d);
    Ref<Sprite> fill;

protected:
    void update(float seconds) override;
};
