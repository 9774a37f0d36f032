#pragma once

#include "engine/object.h"

class PlayerGallery : public Component { // the data behind the scene "PlayerGallery": players of the whole world, to be searched
public:
    static void describe(Description<PlayerGallery>& d);
    Ref<Object> uiRoot;

protected:
    void started() override;
};
