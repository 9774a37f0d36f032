#pragma once

#include "engine/widgets.h"
#include "ui/binding/bind_list.h"
#include "ui/popups/base_popup.h"

class LoadingScreen : public BasePopup { // covers everything while the game waits for an answer; often nobody sees it
protected:
    void playAppearanceSoundEffect() override {}
    void playHiddingSoundEffect() override {}
};
class NoInternetConnectionPopup : public BasePopup {};

void growToWords(const Text& words, const ScrollView& view); // a text that scrolls is as high as all that it says

class MessagePopup : public BasePopup { // its text is bound
public:
    static void describe(Description<MessagePopup>& d);
    Ref<Text> words;
    Ref<ScrollView> view; // of the words
    void setContentData() override { view->setPlace({0, 1}); }

protected:
    void update(float) override { growToWords(*words, *view); }
};

class ComingSoonPopup : public BasePopup {};

class ErrorPopup : public BasePopup {
public:
    static constexpr std::string_view PURCHASE_COMPLETE_MSG = "Purchase complete";
    static void describe(Description<ErrorPopup>& d);
    Ref<Text> description;
    Ref<Object> picture;
    Ref<BindList> contents;
    Wallet wallet() const override { return Wallet::COINS; }
    void setText(std::string_view text);
    void showContents(ObservableList& bought); // in place of the picture
};

class WarningPopup : public BasePopup {
public:
    static void describe(Description<WarningPopup>& d);
    Ref<Text> description;
    void setText(std::string text);
};

class RatePopup : public BasePopup { // "how hard was it?"
public:
    static void describe(Description<RatePopup>& d);
    static inline int SELECTED_DIFFICULTY = 0;
    void selectedValue(int difficulty);
};
class LevelOfFunPopup : public BasePopup {
public:
    static void describe(Description<LevelOfFunPopup>& d);
    void selectedValue(int rating);
};

class PopupItemSizeCounter : public Component { // square cells that fill the width of its grid
public:
    static void describe(Description<PopupItemSizeCounter>& d);

protected:
    void created() override;
};
