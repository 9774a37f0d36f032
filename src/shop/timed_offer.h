// The packs that the server lends to the player for a while. In the lobby an icon counts down to the end of one, and its popup
// opens by itself once in a run.
#pragma once

#include "core/product.h"
#include "ui/binding/bind_list.h"
#include "ui/popups/base_popup.h"

inline constexpr float TIME_UNTIL_OFFERS = 1.2f; // open by themselves: the lobby's bars come first

class SpecialOfferElement : public Component { // how a pack looks, with its price and what it costs at other times
public:
    static void describe(Description<SpecialOfferElement>& d);
    Ref<Text> currentPriceTextfield, regularPriceTextfield;
    void setPrices(std::string currentPrice, std::string regularPrice);
};

class SpecialOfferElementsProvider : public Component { // the looks by their number, from 1; shows one of them
public:
    static void describe(Description<SpecialOfferElementsProvider>& d);
    std::vector<std::string> specialOfferElements; // templates
    SpecialOfferElement* getElement(int id);       // none of that number: none

private:
    Ref<SpecialOfferElement> shown;
};

class TimedOfferPopup : public BasePopup { // each offer has a class of its own, by which its popup is shown
public:
    static void describe(Description<TimedOfferPopup>& d);
    Ref<Text> text, timeLeft;
    Ref<BindList> contents;
    Ref<SpecialOfferElementsProvider> looks;
    virtual GameProductType offer() const = 0;

    Wallet wallet() const override { return Wallet::COINS; }
    void setContentData() override;
    void buy();
};
class StarterPackPopup : public TimedOfferPopup {
    GameProductType offer() const override { return GameProductType::STARTER_PACK; }
};
class WeeklyOfferPopup : public TimedOfferPopup {
    GameProductType offer() const override { return GameProductType::WEEKLY_OFFER; }
};

class TimedOfferIcon : public Component {
public:
    static void describe(Description<TimedOfferIcon>& d);
    Ref<Object> icon;
    Ref<Text> timeLeft;
    Ref<TimedOfferPopup> popup;
    void showPopup();

protected:
    void enabled() override;
    void update(float) override;

private:
    int secondsLeft() const; // 0: there is no offer
    bool opensByItself() const;
    double opensAt = 0;
    int shownSeconds = 0;
};
