/*
 * Makes the tutorials' component classes known to the engine, each under a string that repeats its
 * class name, so renaming a class means looking at its string too.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "ui/tutorials/map_tutorial.h"
#include "ui/tutorials/tutorial_manager.h"
#include "ui/tutorials/tutorial_marks.h"

void registerUiTutorials() {
    registerComponent<TutorialManager>("TutorialManager");
    registerComponent<TutorialPalmController>("TutorialPalmController");
    registerComponent<TutorialUIHighlighter>("TutorialUIHighlighter");
    registerComponent<TutorialUIBoostersHighlighter>("TutorialUIBoostersHighlighter");
    registerComponent<MapTutorialRunner>("MapTutorialRunner");
}
