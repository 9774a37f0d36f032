/*
 * Builds a small scene with camera, sounds and canvas around one template. Plain objects are
 * activated at once, while a popup is handed to Presenter, which first makes a level for it.
 */
#include "app/show.h"

#include "board/engine/level_controller.h"
#include "board/view/level_view.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

namespace {
class Presenter : public Component { // of a popup: many tell of the level that they belong to
public:
    Ref<BasePopup> popup;

protected:
    void started() override { start(show()); }

private:
    Routine show() {
        // The level is built only when both sign-in and configs are done.
        co_await until(
            [] { return GameSession::Instance()->isAuthProcessComplete() && GameSession::Instance()->areConfigsReady; });
        auto& level = object().add<LevelController>();
        level.initialize();
        // Hides the board's root, so that the popup stands alone.
        level.levelView().changeGameRootState(false);
        popup->initialize(level.levelModel());
        // Comes last, so the popup wakes with its level model already given.
        popup->object().setActive(true);
    }
};
}

bool showAlone(std::string_view templatePath) {
    Object& camera = Object::create("Main Camera");
    camera.add<Camera>();
    Object::create("Sounds").add<SoundManager>();
    Object& canvas = Object::create("Canvas");
    canvas.add<Canvas>();
    canvas.add<Rect>();

    // Widgets need a canvas around them, all else stands in the world.
    Object* shown = instantiate(templatePath, &canvas);
    // The camera, sounds and canvas remain even when this fails.
    if (!shown) return false;
    if (!shown->get<Rect>()) {
        shown->setParent(nullptr, Keep::LOCAL);
        shown->setLocalPosition({});
    }
    if (auto* popup = shown->get<BasePopup>())
        Object::create("Presenter").add<Presenter>().popup = popup;
    else
        shown->setActive(true);
    return true;
}
