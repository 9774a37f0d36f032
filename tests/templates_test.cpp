#include "app/registration.h"
#include "data_files.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/widgets.h"

#include <gtest/gtest.h>

namespace {
enum class Mood { GLAD, SAD };
struct IShown { // an interface
    virtual ~IShown() = default;
};
class Card : public Component { // a base
public:
    static void describe(Description<Card>& d) { d.fields<&Card::title, &Card::mood>().operations<&Card::close>(); }
    void close() { told += "close "; }
    Ref<Text> title;
    Mood mood = Mood::GLAD;
    static inline std::string told;
};
class RateCard : public Card, public IShown {
public:
    static void describe(Description<RateCard>& d) {
        d.is<Card>().fields<&RateCard::parts, &RateCard::stars, &RateCard::next>().operations<&RateCard::selectedValue>();
        d.needs<Fade>();
    }
    void selectedValue(int value) { told += std::to_string(value) + " "; }
    std::vector<Ref<Object>> parts;
    std::vector<int> stars;
    Ref<IShown> next;
protected:
    void created() override { told += title->text + " "; } // all of the template is there
};
class TemplatesTest : public DataFileTest {
protected:
    TemplatesTest() {
        registerComponent<Card>("Card");
        registerComponent<RateCard>("RateCard");
        Card::told.clear();
    }
};
}

TEST_F(TemplatesTest, AScreenIsWrittenDownOnce) {
    file(
        "Prefabs/T/Button",
        R"({ "Rect": { "sizeDelta": [300, 100] }, "Button": {}, "children": [ { "name": "Label", "Text": { "text": "OK" } } ] })");
    file("Prefabs/T/Card", R"({ "name": "RateCard", "active": false, "position": [1, 2], "scale": 2,
        // whatever comes later is there already
        "RateCard": { "title": "Panel/Title", "parts": ["Panel", "."], "stars": [1, 3], "mood": "SAD", "next": "." },
        "children": [ { "name": "Panel", "children": [ { "name": "Title", "Text": { "text": "Rate", "colour": "#FF000080", "layer": "TopLayer" } } ] },
            { "use": "Prefabs/T/Button", "name": "Good", "Button": { "click": ["RateCard.selectedValue", 3] }, "Rect": { "position": [5, 0] },
              "change": { "Label": { "Text": { "text": "Good" } } } },
            { "use": "Prefabs/T/Button", "name": "Close", "Button": { "click": "Card.close" } } ] })");
    Object& card = *instantiate("Prefabs/T/Card");
    auto& rate = *card.get<RateCard>();
    EXPECT_FALSE(card.isActive());
    EXPECT_EQ(Card::told, "");
    card.setActive(true);
    EXPECT_EQ(Card::told, "Rate ");

    EXPECT_EQ(card.localPosition(), Vec3(1, 2));
    EXPECT_EQ(rate.title->layer, Layer::TOP);
    EXPECT_NEAR(rate.title->colour.a, .5f, .01f);
    EXPECT_EQ(rate.mood, Mood::SAD);
    EXPECT_EQ(rate.stars, (std::vector{1, 3}));
    EXPECT_EQ(rate.parts.at(0)->name(), "Panel");
    EXPECT_EQ(rate.parts.at(1).get(), &card);
    EXPECT_EQ(rate.next.get(), &rate);
    EXPECT_TRUE(card.get<Fade>()); // its companion
    const auto& children = card.children();
    EXPECT_EQ(children.at(1)->find<Text>()->text, "Good");
    EXPECT_EQ(children.at(1)->get<Rect>()->sizeDelta, Vec2(300, 100));
    EXPECT_EQ(children.at(2)->find<Text>()->text, "OK");

    children.at(1)->get<Button>()->clicked();
    children.at(2)->get<Button>()->clicked();
    EXPECT_EQ(Card::told, "Rate 3 close ");
    EXPECT_EQ(instantiate("Prefabs/T/Nothing"), nullptr);
}

TEST_F(TemplatesTest, MistakesNameFileLineAndCause) {
    const struct {
        std::string_view text, mistake;
    } CASES[] = {
        {"{\n \"Sprit\": {} }", ":2: \"Sprit\": there is no such component"},
        {"{ \"Text\": {\n \"txt\": \"\" } }", ":2: \"txt\": Text has no such field"},
        {"{ \"Text\": { \"layer\": \"Top\" } }", "\"layer\": there is no \"Top\" to choose"},
        {"{ \"Text\": { \"colour\": \"red\" } }", "a colour like"},
        {"{ \"Text\": { \"size\": \"big\" } }", "a number is expected"},
        {"{ \"RateCard\": { \"title\": \"Panel\" } }", "there is no object \"Panel\""},
        {"{ \"RateCard\": { \"title\": \".\" } }", "has no Text"},
        {"{ \"Button\": { \"click\": \"RateCard.selectedValue\" } }", "takes another argument"},
        {"{ \"Button\": { \"click\": [\"RateCard.shut\", 1] } }", "is no operation"},
        {"{ \"Button\": { \"click\": [[]] } }", "an operation and at most one argument"},
        {"{ \"use\": \"Prefabs/T/None\" }", "there is no template"},
        {"{ \"use\": \"Prefabs/T/Wrong9\" }", "uses itself"},
        {"{ \"change\": { \"Label\": {} } }", "no such object to change"},
        {"{ \"colour\": 1 }", "an object has no such property"},
        {"{\n\n \"name\" }", ":3: "},
        {"{ \"pages\": [\"bord\"] }", "there is no page of pictures called \"bord\""},
    };
    int i = -2;
    for (auto& [text, mistake] : CASES) {
        const std::string path = "Prefabs/T/Wrong" + std::to_string(i++);
        file(path, text);
        const auto mistakes = templates::check(path);
        ASSERT_EQ(mistakes.size(), 1u) << text;
        EXPECT_TRUE(mistakes[0].starts_with(path + ":") && mistakes[0].find(mistake) != std::string::npos) << mistakes[0];
    }
}

TEST_F(TemplatesTest, EveryDataFileOfTheGameIsSound) {
    registerGame();
    for (const std::string& mistake : templates::checkAll()) ADD_FAILURE() << mistake;
}
