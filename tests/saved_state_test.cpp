// Small pieces of state: keyed files, time stamps, wrapped texts, with and without encryption.
#include "core/application_persistence.h"
#include "core/serialised_text.h"
#include "core/timestamp_holder.h"
#include "engine/app.h"
#include "engine/scripted.h"

#include <gtest/gtest.h>

namespace {

struct SavedState : testing::Test {
    static constexpr const char* QUEST = "/data/quest.bin";
    ScriptedServices machine;
    App app{machine.services()};
    IApplicationActions life;
    AESFileEncryption cipher{"0123456789abcdef0123456789abcdef"};
    std::string& file(const std::string& path) { return machine.files.contents[path]; }
};

}

TEST_F(SavedState, KeyedFilesAreWrittenOnPause) {
    ApplicationPersistence<int> quest("quest.bin", life, cipher);
    EXPECT_EQ(quest.getValue("QuestId"), 0);
    quest.setValue("QuestId", 7);
    quest.setValue("GroupId", 12);
    quest.setValue("QuestOfflineProgression", 1);
    quest.remove("GroupId");
    EXPECT_FALSE(machine.files.contents.contains(QUEST));
    life.onPause();
    EXPECT_EQ(file(QUEST), R"({"QuestId":7,"QuestOfflineProgression":1})");
    EXPECT_EQ(ApplicationPersistence<int>("quest.bin", life, cipher).getValue("QuestId"), 7);
}

TEST_F(SavedState, TheSwitchEncryptsThem) {
    cipher.NEED_CRYPT = true;
    ApplicationPersistence<int> quest("quest.bin", life, cipher);
    TimestampHolder timestamp(life, "/cache/levelsTimestamp.json", cipher);
    quest.setValue("QuestId", 7);
    timestamp.timestamp = 1700000000;
    life.onPause();
    for (const auto& [path, bytes] : machine.files.contents) EXPECT_EQ(bytes.size(), 16u) << path;
    EXPECT_EQ(cipher.decrypt(file(QUEST)), R"({"QuestId":7})");
    EXPECT_EQ(ApplicationPersistence<int>("quest.bin", life, cipher).getValue("QuestId"), 7);
    EXPECT_EQ(TimestampHolder(life, "/cache/levelsTimestamp.json", cipher).timestamp, 1700000000);
    EXPECT_THROW(cipher.encrypt(""), std::logic_error);
    EXPECT_THROW(cipher.decrypt(""), std::logic_error);
}

TEST_F(SavedState, DamagedFilesCountAsMissing) {
    TimestampHolder builtIn(life, "/none", cipher);
    for (const bool isEncrypted : {false, true}) {
        cipher.NEED_CRYPT = isEncrypted;
        for (const std::string bytes : {"", "{\"QuestId\":", "{\"QuestId\":\"seven\"}", "\x01\x02\x03"}) {
            file(QUEST) = file("/cache/time") = bytes;
            EXPECT_EQ(ApplicationPersistence<int>("quest.bin", life, cipher).getValue("QuestId"), 0) << bytes;
            EXPECT_EQ(TimestampHolder(life, "/cache/time", cipher).timestamp, builtIn.timestamp) << bytes;
        }
    }
}

TEST(SerialisedText, HasFixedBytes) {
    EXPECT_EQ(hex(wrapText("{\"a\":\"\u00e9\"}")), "0001000000ffffffff01000000000000000601000000"
                                                   "0a7b2261223a22c3a9227d0b");
    for (const auto& [length, bytes] : {std::pair{0, 24}, {127, 151}, {128, 153}, {70000, 70026}}) {
        const std::string text(length, 'x'), wrapped = wrapText(text);
        EXPECT_EQ(wrapped.size(), static_cast<std::size_t>(bytes));
        EXPECT_EQ(unwrapText(wrapped), text);
        EXPECT_EQ(unwrapText(wrapped.substr(0, wrapped.size() - 1)), std::nullopt) << "cut short";
        EXPECT_EQ(unwrapText(wrapped + "x"), std::nullopt);
    }
    EXPECT_EQ(unwrapText(""), std::nullopt);
    EXPECT_EQ(unwrapText("{}"), std::nullopt);
}
