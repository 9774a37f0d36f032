#include "ui/popups/small_popups.h"

#include "core/session.h"
#include "engine/templates.h"

#include <algorithm>

void ErrorPopup::describe(Description<ErrorPopup>& d) {
    d.is<BasePopup>().fields<&ErrorPopup::description, &ErrorPopup::picture, &ErrorPopup::contents>();
}
void ErrorPopup::setText(std::string_view text) {
    description->text = text;
    picture->setActive(true);
    contents->object().setActive(false);
}
void ErrorPopup::showContents(ObservableList& bought) {
    picture->setActive(false);
    contents->object().setActive(true);
    contents->Bind(bought, contents->key);

    constexpr int MOST_IN_A_ROW = 4;
    constexpr float SIZE_IN_TWO_ROWS = .64f;
    const bool isMuch = bought.Count() > MOST_IN_A_ROW;
    contents->get<Grid>()->columns = isMuch ? (bought.Count() + 1) / 2 : 0;
    contents->object().setLocalScale(Vec3{1, 1, 1} * (isMuch ? SIZE_IN_TWO_ROWS : 1));
}

void MessagePopup::describe(Description<MessagePopup>& d) {
    d.is<BasePopup>().fields<&MessagePopup::words, &MessagePopup::view>();
}

void growToWords(const Text& words, const ScrollView& view) {
    words.get<Rect>()->sizeDelta.y = std::max(view.get<Rect>()->size().y, words.measured().y);
}

void WarningPopup::describe(Description<WarningPopup>& d) { d.is<BasePopup>().fields<&WarningPopup::description>(); }
void WarningPopup::setText(std::string text) {
    if (description) description->text = std::move(text);
}

void RatePopup::describe(Description<RatePopup>& d) { d.is<BasePopup>().operations<&RatePopup::selectedValue>(); }
void RatePopup::selectedValue(int difficulty) {
    SELECTED_DIFFICULTY = difficulty;
    object().setActive(false);
    successCallback();
}

void LevelOfFunPopup::describe(Description<LevelOfFunPopup>& d) {
    d.is<BasePopup>().operations<&LevelOfFunPopup::selectedValue>();
}
void LevelOfFunPopup::selectedValue(int rating) {
    GameSession::Instance()->InvokeTrackingEvent(Tracking::LEVEL_FUN_SELECTED, rating);
    object().setActive(false);
    successCallback();
}

void PopupItemSizeCounter::describe(Description<PopupItemSizeCounter>& d) { d.needs<Grid>(); }
void PopupItemSizeCounter::created() {
    auto* grid = get<Grid>();
    const float side = get<Rect>()->size().x / static_cast<float>(std::max(grid->columns, 1));
    grid->cellSize = {side, side};
}
