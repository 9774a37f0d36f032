#pragma once

#include "engine/object.h"

class BoundGallery : public Component { // the data behind the scene "BoundGallery": a tea party
public:
    static void describe(Description<BoundGallery>& d);
    Ref<Object> uiRoot;

protected:
    void started() override;

private:
    Routine holdParty();
};
