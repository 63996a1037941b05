/*
 * Pins the exact results of the Static helpers: number and time texts, tolerant reads from a Json
 * tree, colours, text encryption, ids, aiming and star requirements. Edge cases carry much of the
 * weight, such as trailing spaces, fallback values and input that must throw DataError.
 * ClockAndDeviceId relies on a FreshProfile for its clock, and LookAt creates a scene node that it
 * clears again.
 */
#include "game/data/static.h"

#include <gtest/gtest.h>

#include "harness/fresh_profile.h"
#include "platform/base/clock.h"
#include "platform/io/json.h"
#include "platform/scene/scene.h"

namespace {

TEST(Static, FormatNumber) {
    // At most one decimal is shown and a zero is dropped, so 1050 gives 1K.
    for (auto [number, text] : {std::pair{999, "999"},
                                {1000, "1K"},
                                {1050, "1K"},
                                {1500, "1.5K"},
                                {12345, "12.3K"},
                                {100000, "100K"},
                                {10000000, "10M"},
                                {2147483647, "2.1B"}}) {
        EXPECT_EQ(Static::FormatNumberShorter(number), text);
    }
    EXPECT_EQ(Static::FormatNumberAddChar(1234567, ",", 999999999), "1,234,567");
    EXPECT_EQ(Static::FormatNumberAddChar(123456, ",", 999999999), "123,456");
    // The last argument is the limit for grouped digits. A number above it gets the short form.
    EXPECT_EQ(Static::FormatNumberAddChar(1234567, ",", 999999), "1.2M");
    EXPECT_EQ(Static::GetNumberItemNameFormatString(ITEM_NAME::SUPPLY_BOX, 1000), "x1,000");
    EXPECT_EQ(Static::GetNumberItemNameFormatString(ITEM_NAME::TEMPEST_PIECES, 3), "3");
}

TEST(Static, FormatTime) {
    // Seconds are dropped once there are hours. A whole day keeps a trailing space, which the
    // comparison includes.
    for (auto [seconds, text] : {std::pair{0, "0s"},
                                 {60, "1m"},
                                 {90, "1m 30s"},
                                 {3600, "1h"},
                                 {3661, "1h 1m"},
                                 {86400, "1d "},
                                 {2 * 86400 + 7200, "2d 2h"}}) {
        EXPECT_EQ(Static::FormatTime(seconds), text);
    }
    EXPECT_EQ(Static::FormatTimeLong(3661), "1h 1m 1s");
    EXPECT_EQ(Static::FormatTimeLong(60), "1m ");
    EXPECT_EQ(Static::FormatTimeLong(0), "");
}

TEST(Static, GetNodeValues) {
    Json tree = Json::Parse(R"({"zero": 0, "text": "12.5", "off": "False", "none": null, "no": false, "empty": ""})");
    EXPECT_EQ(Static::GetNodeIntValue(tree, "zero", 7), 0);
    EXPECT_EQ(Static::GetNodeIntValue(tree, "text", 7), 12);
    EXPECT_EQ(Static::GetNodeFloatValue(tree, "text", 7), 12.5f);
    EXPECT_EQ(Static::GetNodeStringValue(tree, "zero", "none"), "0");
    // Null, false, "False" and an empty text count as no number, just like a missing key, so the
    // fallback 7 is returned. A real 0 is kept, as the first check shows.
    for (const char* key : {"off", "none", "no", "empty", "missing"}) {
        EXPECT_EQ(Static::GetNodeIntValue(tree, key, 7), 7) << key;
        EXPECT_FALSE(Static::GetNodeBoolValue(tree, key, false)) << key;
    }
    // A stored false counts as present, while null counts as missing.
    EXPECT_TRUE(Static::NodeHasKey(tree, "no"));
    EXPECT_FALSE(Static::NodeHasKey(tree, "none"));
}

TEST(Static, ParseColor) {
    EXPECT_EQ(Static::Parse("#FF0000FF"), (Color{1, 0, 0, 1}));
    // Without alpha digits the colour is opaque.
    EXPECT_EQ(Static::Parse("0x00FF00"), (Color{0, 1, 0, 1}));
    EXPECT_THROW(Static::Parse("#FF00"), DataError);
    EXPECT_THROW(Static::Parse("#GG0000"), DataError);
}

TEST(Static, EncryptRoundTrip) {
    // 97, 98, 99 and 100 are the character codes of the result; the other numbers don't appear in
    // it.
    EXPECT_EQ(Static::Decrypt("3,9,97,98,99,50,100"), "abcd");
    for (std::string text : {"", "a", "abc", "Zoë, 한국어\n", "[1,2,3]"}) {
        for (int round = 0; round < 20; ++round) {
            std::string encrypted = Static::Encrypt(text);
            EXPECT_EQ(encrypted.find_first_not_of("0123456789,"), std::string::npos);
            EXPECT_EQ(Static::Decrypt(encrypted), text);
        }
    }
    // Plain JSON passes through unchanged, which lets callers read encrypted and unencrypted
    // records alike.
    EXPECT_EQ(Static::Decrypt("{\"a\": 1}"), "{\"a\": 1}");
    EXPECT_EQ(Static::Decrypt(""), "");
    // The last text holds a number too large for 32 bits, which must be refused and not wrapped.
    for (const char* corrupt : {"null", "3,9,", "3;9", "3,99999999999"}) {
        EXPECT_THROW(Static::Decrypt(corrupt), DataError) << corrupt;
    }
}

TEST(Static, ClockAndDeviceId) {
    FreshProfile profile;
    EXPECT_EQ(Static::CurrentTimeInSecond(), FreshProfile::noon);
    EXPECT_EQ(Static::CurrentDate().tm_hour, 12);
    EXPECT_EQ(Clock::Midnight(), FreshProfile::noon - 12 * 3600);
    std::string id = Static::GetDeviceId();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(Static::GetMyIdLeaderboard(), id);
}

TEST(Static, LookAt) {
    Node* node = Node::Create("Gun");
    node->SetWorldPosition({1, 1});
    Static::LookAtDirection2D(*node, {1, 5});   // straight up
    EXPECT_NEAR(node->WorldRotation(), 90, 0.001f);
    Static::LookAtTarget(*node, {1, 5});
    // The target is straight up again, yet the angle is 0: this helper turns the node's upward
    // side to the target, while the one above turns its right side.
    EXPECT_NEAR(node->WorldRotation(), 0, 0.001f);
    Scene::Clear();
}

TEST(Static, StarRequirements) {
    // The requirement holds from level 24 to 31 and grows by 16 every eight levels: level 104 is
    // ten steps after 24, so 22 + 10 x 16 = 182.
    for (auto [level, stars] : {std::pair{23, 0}, {24, 22}, {31, 22}, {32, 38}, {104, 182}}) {
        EXPECT_EQ(Static::GetStarLevelRequirement(level), stars);
    }
}

}   // namespace
