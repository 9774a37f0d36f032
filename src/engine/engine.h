// Everything the engine offers; main thread only. Public fields are plain knobs: the engine reads them every frame.
#pragma once

#include "audio.h"     // AudioPlayer
#include "drawing.h"   // Sprite, Text, Line, Trail, Particles, Fade, SortingGroup, Camera
#include "event.h"     // Event: several may listen
#include "json.h"      // readJson, writeJson
#include "maths.h"     // Vec2, Vec3, Affine, Colour
#include "object.h"    // Object and Component, of which scenes are made; searches and changes of scenes
#include "pointer.h"   // touches: PressTarget, DragTarget, Collider
#include "ref.h"       // Ref: points at what may die first
#include "resources.h" // what the game loads, by path
#include "routine.h"   // Routine: a function that waits
#include "services.h"  // engine(): clock, random numbers, files, network, device, log ...
#include "templates.h" // instantiate(), and what data files may say to a component
#include "tween.h"     // moveTo, scaleTo, fadeTo, sequence ...
#include "widgets.h"   // Button, Toggle, InputField, ScrollView; with layout.h: Rect, Canvas, Grid, ClipArea
