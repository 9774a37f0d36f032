// The first scene: a picture, until the player is known and the levels are there.
#pragma once

#include "engine/widgets.h"

class RootScene : public Component {
public:
    static void describe(Description<RootScene>& d);
    Ref<Object> uiRoot;   // its widgets show the game's data
    Ref<Button> buttonFB; // the social login, for who isn't logged in; none: the scene has no such button

    void loadMapScene() { start(loadTransitionScene()); } // unless the game has to be updated first
    void facebookLogin();

protected:
    void started() override { start(greetPlayer()); }

private:
    Routine greetPlayer();
    Routine loadTransitionScene();
    void checkFBButtonStatus();
};

class PreloaderBar : public Component { // follows the steps of the start, then the levels' download
public:
    static void describe(Description<PreloaderBar>& d);
    Ref<Sprite> fill;

protected:
    void update(float seconds) override;
};
