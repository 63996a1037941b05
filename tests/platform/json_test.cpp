#include <gtest/gtest.h>

#include <ctime>

#include "platform/io/record.h"

TEST(Json, ParsesALargeObjectInLinearTime) {
    auto secondsToParse = [](const std::string& text) {
        std::clock_t best = std::numeric_limits<std::clock_t>::max();   // a busy machine inflates single runs
        for (int run = 0; run < 5; ++run) {
            const std::clock_t start = std::clock();
            EXPECT_EQ(Json::Parse(text).Size(), 30'000u);
            best = std::min(best, std::clock() - start);
        }
        return static_cast<double>(best) / CLOCKS_PER_SEC;
    };
    std::string members, items;
    for (int key = 0; key < 30'000; ++key) {
        members += (key ? ",\"" : "\"") + std::to_string(key) + "\":0";
        items += (key ? ",\"" : "\"") + std::to_string(key) + "\"";
    }
    // Searching the keys linearly is some 300 times slower than the list.
    EXPECT_LT(secondsToParse("{" + members + "}"), 30 * secondsToParse("[" + items + "]"));

    const Json repeated = Json::Parse("{" + members + R"(,"3":1,"29999":2})");
    EXPECT_EQ(repeated.Size(), 30'000u);
    EXPECT_EQ(repeated["3"].AsInt(), 1);
    EXPECT_EQ(repeated["29999"].AsInt(), 2);
}

TEST(Json, CountsTheValuesOfUntrustedText) {
    const char* fiveValues = R"({"a": [1, null], "b": {}})";
    EXPECT_EQ(Json::ParseUntrusted(fiveValues, 5), Json::Parse(fiveValues));
    EXPECT_THROW(Json::ParseUntrusted(fiveValues, 4), DataError);
}

TEST(Json, AnEnumTakesOnlyItsOwnNumbers) {
    enum class Side { Left, Right = 5 };
    for (const char* text : {"5", "1", "-1", "128", "4294967301", "1e30"}) {
        Side side = Side::Left;
        Reader reader("test");
        reader.logsErrors = false;
        ReadValue(Json::Parse(text), side, reader);
        const bool isValid = text == std::string("5");
        EXPECT_EQ(reader.Errors().empty(), isValid) << text;
        EXPECT_EQ(side, isValid ? Side::Right : Side::Left) << text;
    }
}
