#include "engine/binary.h"

#include <gtest/gtest.h>

TEST(Binary, PacksAndUnpacks) {
    std::string text;
    for (int i = 0; i < 100'000; ++i) text += std::to_string(i * 7919 % 1000);
    const std::string packed = gzip(text);
    EXPECT_LT(packed.size(), text.size());
    EXPECT_EQ(gunzip(packed), text);
    EXPECT_EQ(gunzip(gzip("")), "");
    EXPECT_EQ(gunzip(gzip("one ") + gzip("two")), "one two");
    EXPECT_EQ(gunzip(packed.substr(0, packed.size() / 2)), std::nullopt);
    EXPECT_EQ(gunzip("no packed text"), std::nullopt);
}

TEST(Binary, Digest) {
    EXPECT_EQ(hex(md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(hex(md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
}

TEST(Binary, CipherAgreesWithThePublishedOne) {
    std::string key, vector;
    for (int i = 0; i < 32; ++i) key += static_cast<char>(i);
    for (int i = 0; i < 16; ++i) vector += static_cast<char>(i);
    const AesKey aes{key, vector};
    // openssl enc -aes-256-cbc -K 000102... -iv 000102...
    EXPECT_EQ(hex(aes.encrypt("{\"coins\":5}")), "58e57a2a57472d5f8e33dc5db5efdc93");
    const AesKey ascii{"0123456789abcdef0123456789abcdef", "abcdef9876543210"};
    EXPECT_EQ(hex(ascii.encrypt("{\"QuestId\":7}")), "2c3d398e3f63e74875742f3a5924970c");
    for (const std::size_t length : {0, 1, 15, 16, 17, 4096}) {
        const std::string text(length, 'x');
        EXPECT_EQ(aes.encrypt(text).size(), length / 16 * 16 + 16);
        EXPECT_EQ(aes.decrypt(aes.encrypt(text)), text);
    }
    EXPECT_EQ(aes.decrypt("not sixteen"), std::nullopt);
    EXPECT_EQ(aes.decrypt(""), std::nullopt);
}

TEST(Binary, AddressesAreEscaped) {
    EXPECT_EQ(escapeUrl("Grüße & mehr/?"), "Gr%C3%BC%C3%9Fe%20%26%20mehr%2F%3F");
    EXPECT_EQ(unescapeUrl("Gr%C3%BC%C3%9Fe%20%26%20mehr%2F%3F"), "Grüße & mehr/?");
    EXPECT_EQ(escapeUrl(""), "");
}

TEST(Binary, IdentifiersDiffer) {
    const std::string one = newIdentifier();
    EXPECT_EQ(one.size(), 36u);
    EXPECT_NE(one, newIdentifier());
}
