/*
 * Registers the binding components with the engine, pairing each C++ type with a string name. In
 * this list every name equals its class name, and the string is written out separately, so
 * renaming a class leaves its registered name as it was. A component added to this group needs its
 * own line here to be registered with the rest.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "ui/binding/bind_list.h"
#include "ui/binding/data_viewer.h"

void registerUiBinding() {
    registerComponent<DataBindContext>("DataBindContext");
    registerComponent<GameModel>("GameModel");
    registerComponent<BindText>("BindText");
    registerComponent<BindVisible>("BindVisible");
    registerComponent<BindButtonInteractible>("BindButtonInteractible");
    registerComponent<BindTabs>("BindTabs");
    registerComponent<BindImage>("BindImage");
    registerComponent<BindFilled>("BindFilled");
    registerComponent<BindIcon>("BindIcon");
    registerComponent<BindColor>("BindColor");
    registerComponent<BindAnimatorTrigger>("BindAnimatorTrigger");
    registerComponent<BindInputField>("BindInputField");
    registerComponent<BindButtonClick>("BindButtonClick");
    registerComponent<BindToggle>("BindToggle");
    registerComponent<BindToggleClick>("BindToggleClick");
    registerComponent<BindList>("BindList");
    registerComponent<MultiPrefabBindList>("MultiPrefabBindList");
    registerComponent<DataViewer>("DataViewer");
}
