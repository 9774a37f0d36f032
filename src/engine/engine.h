// Everything the engine offers; main thread only. Public fields are plain knobs: the engine reads them every frame.
#pragma once

#include "audio.h"
#include "drawing.h"
#include "event.h"
#include "json.h"
#include "maths.h"
#include "object.h"
#include "pointer.h"
#include "ref.h"
#include "resources.h"
#include "routine.h"
#include "services.h"
#include "templates.h"
#include "tween.h"
#include "widgets.h"
