/*
 * Checks the JSON parser and writer by passing text through Json::Parse and comparing the result
 * by Write, Size, GetType or value, or by expecting a DataError. ParseUntrusted takes a limit on
 * the number of values as well. The last case passes parsed numbers on to ReadValue, whose Reader
 * collects errors instead of throwing. The cases share no state.
 */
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
    // Both texts hold the same 30,000 strings, so the time is bounded by a ratio measured on one
    // machine and not by an absolute figure.
    std::string members, items;
    for (int key = 0; key < 30'000; ++key) {
        members += (key ? ",\"" : "\"") + std::to_string(key) + "\":0";
        items += (key ? ",\"" : "\"") + std::to_string(key) + "\"";
    }
    // Searching the keys linearly is some 300 times slower than the list.
    EXPECT_LT(secondsToParse("{" + members + "}"), 30 * secondsToParse("[" + items + "]"));

    // A repeated key takes the later value without adding an entry, hence the unchanged size.
    const Json repeated = Json::Parse("{" + members + R"(,"3":1,"29999":2})");
    EXPECT_EQ(repeated.Size(), 30'000u);
    EXPECT_EQ(repeated["3"].AsInt(), 1);
    EXPECT_EQ(repeated["29999"].AsInt(), 2);
}

TEST(Json, ParsesEveryKindOfValue) {
    const std::pair<const char*, const char*> cases[] = {
        {"\xEF\xBB\xBF [ true,false , null,{},[] ]\r\n", "[true,false,null,{},[]]"},
        {"[0, -12, 1.5E-2, 2e+3, 9223372036854775807, 1e20]", "[0,-12,0.015,2000.0,9223372036854775807,1e+20]"},
        {R"("a\u0041\u00e9\u20AC\ud83d\ude00é\/\"\n")", R"("aAé€😀é/\"\n")"},
        {R"({"a": {"a": 1, "b": [2]}, "b": 3, "a": [4]})", R"({"a":[4],"b":3})"},
        {"// one\n[1, /* two */ 2] // three", "[1,2]"},
    };
    for (const auto& [text, written] : cases) EXPECT_EQ(Json::Parse(text).Write(), written);
    // One above the largest signed 64-bit integer, which the table shows is kept exactly.
    EXPECT_EQ(Json::Parse("9223372036854775808").GetType(), Json::Type::Float);
}

// Plain text is taken in blocks.
TEST(Json, EscapesACharacterWhereverItStands) {
    const std::pair<const char*, const char*> cases[] = {{"\"", "\\\""},      {"\\", "\\\\"},   {"\n", "\\n"},
                                                         {"\x1F", "\\u001f"}, {"\x7F", "\x7F"}, {"é", "é"}};
    for (const auto& [character, written] : cases) {
        // Moves the character through offsets 0 to 33, so that it meets each position in a block
        // of up to 32 bytes and both sides of its edge.
        for (size_t before = 0; before <= 33; ++before) {
            const std::string left(before, 'a'), right(33 - before, '~');
            const Json text = left + character + right;
            EXPECT_EQ(text.Write(), '"' + left + written + right + '"');
            EXPECT_EQ(Json::Parse(text.Write()), text);
        }
    }
}

TEST(Json, RefusesMalformedText) {
    for (const char* text : {"",          "[1,]",        "[1 2]",       "{\"a\" 1}",   "{a: 1}",   "1 1",    "01",
                             "-",         "1.",          "1e",          "1e999",       "tru",      "\"\n\"", "\"\\x\"",
                             "\"\\u12\"", "\"\\u-123\"", "\"\\ud83d\"", "\"\\ude00\"", "\"\xC3\"", "1 /*",   "1 /"})
        EXPECT_THROW(Json::Parse(text), DataError) << text;
    EXPECT_THROW(Json::Parse(std::string(100'000, '[')), DataError);
    // One value is far below the limit of 9, so it is the content that is refused: a comment,
    // which Parse accepts, and an escaped null character.
    for (const char* text : {"1 // comment", "\"\\u0000\""})
        EXPECT_THROW(Json::ParseUntrusted(text, 9), DataError) << text;

    // Copies without a terminator, so that the sanitizer sees any read past the end.
    const std::string_view whole = R"({"a": [-1.5e3, null, "é\ud83d\ude00\n"] /* b */})";
    // The closing brace comes last, so no shorter piece is complete. At length 0 the pointer may
    // even be null.
    for (size_t length = 0; length < whole.size(); ++length) {
        const std::vector<char> start(whole.begin(), whole.begin() + length);
        EXPECT_THROW(Json::Parse({start.data(), length}), DataError) << length;
    }
}

TEST(Json, CountsTheValuesOfUntrustedText) {
    // The outer object, the list, 1, null and the empty object make five; keys do not count.
    const char* fiveValues = R"({"a": [1, null], "b": {}})";
    EXPECT_EQ(Json::ParseUntrusted(fiveValues, 5), Json::Parse(fiveValues));
    EXPECT_THROW(Json::ParseUntrusted(fiveValues, 4), DataError);
}

TEST(Json, AnEnumTakesOnlyItsOwnNumbers) {
    enum class Side { Left, Right = 5 };
    // 1 lies between the two enumerators, so a range check would let it through. 4294967301 is
    // 2^32 + 5 and would turn into a valid 5 if cut to 32 bits.
    for (const char* text : {"5", "1", "-1", "128", "4294967301", "1e30"}) {
        Side side = Side::Left;
        Reader reader("test");
        reader.logsErrors = false;
        ReadValue(Json::Parse(text), side, reader);
        const bool isValid = text == std::string("5");
        EXPECT_EQ(reader.Errors().empty(), isValid) << text;
        // A refused number must leave the target as it was.
        EXPECT_EQ(side, isValid ? Side::Right : Side::Left) << text;
    }
}
