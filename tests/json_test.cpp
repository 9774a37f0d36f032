#include "engine/json.h"
#include "engine/names.h"
#include "engine/ordered_map.h"

#include <gtest/gtest.h>
#include <map>

namespace {
enum class Fruit { NONE, APPLE, PEAR = 7 };

struct Place { // a list in the file
    int x = -1, y = -1;
    template <class J> void json(J& j) { j.list(x, y); }
};
struct Truncated {
    static void read(const JsonValue& from, int& into) {
        float number = 0;
        from.number(number);
        into = static_cast<int>(number);
    }
    static void write(JsonWriter& to, int value) { to.write(value); }
};
struct Help {
    int first = 6, later = 11;
    template <class J> void json(J& j) {
        j("first", first);
        j("later", later);
    }
};
struct Base {
    std::string name;
    virtual ~Base() = default;
    template <class J> void json(J& j) { j("name", name); }
};
struct Profile : Base {
    int coins = 50;
    std::int64_t ticks = 0;
    float share = 0;
    double precise = 0;
    bool open = false;
    Fruit fruit = Fruit::NONE;
    Place place;
    Help help;
    int width = 1;
    std::uint8_t walls = 0;
    std::vector<int> drops;
    std::vector<Help> helps;
    std::optional<std::string> language;
    std::optional<Help> extra;
    std::map<int, bool> rewards;
    OrderedMap<std::string, int> counts;
    RawJson data;
    template <class J> void json(J& j) {
        Base::json(j);
        j("coins", coins);
        j("ticks", ticks);
        j("share", share);
        j("precise", precise);
        j("open", open);
        j("fruit", fruit);
        j("place", place);
        j("help", help);
        j("width", width, Truncated{});
        j("walls", walls);
        j.onlyRead("wallBits", [&](const JsonValue& bits) {
            for (const JsonValue& bit : bits) walls |= bit.as<int>();
        });
        j("drops", drops, OMIT_EMPTY);
        j("helps", helps, OMIT_EMPTY);
        j("language", language);
        j("extra", extra, OMIT_EMPTY);
        j("rewards", rewards);
        j("counts", counts);
        j("data", data);
        j.onlyWrite("coinsAgain", coins);
    }
};
const Profile read(std::string_view text) {
    Profile profile;
    const auto fault = readJson(text, profile);
    EXPECT_FALSE(fault) << fault->line << ": " << fault->text;
    return profile;
}
}

TEST(Json, WhatIsWrittenReadsBackTheSame) {
    Profile profile;
    profile.name = "Zoë \"Z\"\n\x01";
    profile.ticks = 638'000'000'000'000'001;
    profile.share = 0.1f;
    profile.precise = 1.0 / 3;
    profile.fruit = Fruit::PEAR;
    profile.place = {3, 4};
    profile.rewards = {{12, true}, {-3, false}};
    profile.counts["late"] = 2;
    profile.counts["early"] = 1;
    profile.data.text = R"({ "b" : [1.50, 2] , "a":null })";
    const std::string text = writeJson(profile);
    EXPECT_EQ(text, R"({"name":"Zoë \"Z\"\n\u0001","coins":50,"ticks":638000000000000001,"share":0.1,)"
                    R"("precise":0.3333333333333333,"open":false,"fruit":7,"place":[3,4],"help":{"first":6,"later":11},)"
                    R"("width":1,"walls":0,"language":null,"rewards":{"-3":false,"12":true},"counts":{"late":2,"early":1},)"
                    R"("data":{ "b" : [1.50, 2] , "a":null },"coinsAgain":50})");
    EXPECT_EQ(writeJson(read(text)), text);
}

TEST(Json, OnlyWhatIsGivenChanges) {
    const Profile profile = read("\xEF\xBB\xBF"
                                 R"(// by hand
        { "coins": null, "unknown": [{"coins": 1}], "help": /*/ half */ { "later": 20 }, "width": "3.9", "open": 1,
          "helps": [{"first": 1}, null, {}], "extra": {}, "language": "de", "share": 2e-1 })");
    EXPECT_EQ(profile.coins, 50);
    EXPECT_EQ(profile.help.first, 6);
    EXPECT_EQ(profile.help.later, 20);
    EXPECT_EQ(profile.width, 3);
    EXPECT_TRUE(profile.open);
    ASSERT_EQ(profile.helps.size(), 2u);
    EXPECT_EQ(profile.helps[0].later, 11);
    EXPECT_TRUE(profile.extra);
    EXPECT_EQ(profile.language, "de");
    EXPECT_EQ(profile.share, .2f);
}

TEST(Json, MembersActInTheOrderOfTheDocument) {
    EXPECT_EQ(read(R"({"wallBits": [8], "walls": 2, "wallBits": [1]})").walls, 3);
    EXPECT_EQ(read(R"({"wallBits": [8, 1], "walls": 2})").walls, 2);
}

TEST(Json, FaultsNameTheirLine) {
    const struct {
        std::string_view text;
        int line;
        std::string_view cause;
    } CASES[] = {
        {"", 1, "empty"},
        {"{\n \"coins\": 1,\n \"open\" true }", 3, "colon"},
        {"{\n\n \"coins\": \"many\" }", 3, "\"coins\": a whole number"},
        {"{\"coins\": 3000000000}", 1, "whole number"},
        {"{\"walls\": 256}", 1, "whole number"},
        {"{\"share\": \"nan\"}", 1, "a number"},
        {"{\"help\": [1]}", 1, "a record"},
        {"{\"rewards\": {\n\"x\": true}}", 2, "must be a whole number"},
        {"{} {}", 1, "root"},
    };
    for (auto& [text, line, cause] : CASES) {
        Profile profile;
        const auto fault = readJson(text, profile);
        ASSERT_TRUE(fault) << text;
        EXPECT_EQ(fault->line, line) << text;
        EXPECT_TRUE(fault->text.find(cause) != std::string::npos) << fault->text;
        EXPECT_EQ(profile.coins, 50);
    }
    Profile profile;
    EXPECT_TRUE(readJson(std::string(1'000'000, '['), profile));
}

TEST(Json, EnumerationsHaveTheirNames) {
    EXPECT_EQ(nameOf(Fruit::PEAR), "PEAR");
    EXPECT_EQ(valueOf<Fruit>("APPLE"), Fruit::APPLE);
    EXPECT_FALSE(valueOf<Fruit>("apple"));
    EXPECT_EQ(nameOf(static_cast<Fruit>(5)), "");
}
