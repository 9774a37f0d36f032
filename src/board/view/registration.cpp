#include "app/registration.h"

#include "board/view/trail_effect.h"
#include "engine/templates.h"

void registerBoardView() { registerComponent<TrailEffect>("TrailEffect"); }
