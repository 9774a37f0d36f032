#include "app/show.h"

#include "core/sound_manager.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/widgets.h"

bool showAlone(std::string_view templatePath) {
    Object& camera = Object::create("Main Camera");
    camera.add<Camera>();
    Object::create("Sounds").add<SoundManager>();
    Object& canvas = Object::create("Canvas");
    canvas.add<Canvas>();
    canvas.add<Rect>();

    // Widgets need a canvas around them, all else stands in the world.
    Object* shown = instantiate(templatePath, &canvas);
    if (!shown) return false;
    if (!shown->get<Rect>()) {
        shown->setParent(nullptr, Keep::LOCAL);
        shown->setLocalPosition({});
    }
    shown->setActive(true);
    return true;
}
