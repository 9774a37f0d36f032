/*
 * Passes on what is tapped at the edges of lobby and rooms, sets labels and usable buttons, and
 * keeps the map's scroll place between two limits.
 */
#include "ui/lobby/map_panels.h"

#include "core/app_services.h"
#include "core/session.h"
#include "engine/templates.h"
#include "engine/text.h"

void PlayLevelButton::describe(Description<PlayLevelButton>& d) {
    d.fields<&PlayLevelButton::button, &PlayLevelButton::levelLabel>();
}

void PlayLevelButton::setLevel(int level) { levelLabel->text = concat("Level ", level); }

void BottomMapPanel::describe(Description<BottomMapPanel>& d) {
    d.fields<&BottomMapPanel::playLevelButton>()
        .operations<&BottomMapPanel::PlayButtonClicked, &BottomMapPanel::onAddItemClicked>();
}

void BottomLeftPartPanel::describe(Description<BottomLeftPartPanel>& d) {
    d.fields<&BottomLeftPartPanel::addItemsButton, &BottomLeftPartPanel::roomsButton, &BottomLeftPartPanel::backButton,
             &BottomLeftPartPanel::price>()
        .operations<&BottomLeftPartPanel::onRoomsButtonClicked>();
}

void BottomLeftPartPanel::onRoomsButtonClicked() { service<ISceneDataManager>().LoadScene(Scenes::RoomsChooseScene); }

void BottomLeftPartPanel::setUIPanelElementsStatus(bool isUsable) {
    // A panel may lack some of these buttons, so empty ones are skipped.
    for (const Ref<Button>& button : {addItemsButton, roomsButton, backButton})
        if (button) button->usable = isUsable;
}

void MapScroll::describe(Description<MapScroll>& d) { d.needs<ScrollView>().fields<&MapScroll::minPos, &MapScroll::maxPos>(); }

void MapScroll::started() {
    // Read before the listener is added, so that even the first pull too far has a place to go
    // back to.
    prevPos = get<ScrollView>()->place();
    get<ScrollView>()->changed.add(this, &MapScroll::ListenerMethod);
}

void MapScroll::ListenerMethod(Vec2 place) {
    auto* scroll = get<ScrollView>();
    // With maxPos 1.7, a pull from 1.65 to 1.75 goes back to 1.65; the limits themselves are
    // allowed. prevPos is then read from the scroll again, so it follows what was kept.
    if (place.x < minPos || place.x > maxPos) scroll->setPlace(prevPos);
    prevPos = scroll->place();
}
