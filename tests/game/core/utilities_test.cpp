/*
 * Exercises four helpers: the CSV splitter, the countdown step, the screen log and the preferences
 * wrapper. The log is one shared instance whose text and enabled state outlast each call, so the
 * order of calls in its test matters and each expectation builds on the ones before.
 */
#include <gtest/gtest.h>

#include "game/core/brisk_debug.h"
#include "game/core/player_prefs_c.h"
#include "game/core/ulvo.h"
#include "game/core/utils_read_csv.h"
#include "harness/fresh_profile.h"
#include "platform/graphics/text.h"
#include "platform/scene/scene.h"

namespace {

using Rows = std::vector<std::vector<std::string>>;

TEST(UtilsReadCSV, ReadsCells) {
    // A blank line gives a row with one empty cell, a final line break adds no row, and an
    // unclosed quote keeps the rest of the text, quote mark included, in one cell.
    const std::pair<std::string, Rows> cases[] = {
        {"a,\"b,c\",\"d\"\"e\"\n1,2", {{"a", "b,c", "d\"e"}, {"1", "2"}}},
        {"x,y,\n", {{"x", "y", ""}}},
        {"\"two\nlines\",\"\",\"\"\"said\"\"\"\n\nlast", {{"two\nlines", "", "\"said\""}, {""}, {"last"}}},
        {"", {}},
        {"\"open,1\n2", {{"\"open,1\n2"}}},
    };
    for (const auto& [text, rows] : cases) EXPECT_EQ(UtilsReadCSV::ReadCSV(text, ','), rows) << text;
    EXPECT_EQ(UtilsReadCSV::ReadCSV("a,b;c", ';'), (Rows{{"a,b", "c"}}));
}

TEST(Ulvo, CountsDownOnce) {
    // The result is 0 while time is left, 1 on the call that uses it up, then -1.
    float time = 0.15f;
    EXPECT_EQ(Ulvo::ManualCoutdown(time, 1), 0);
    EXPECT_EQ(Ulvo::ManualCoutdown(time, 1), 1);
    EXPECT_EQ(Ulvo::ManualCoutdown(time, 1), -1);
    time = 0.02f;
    EXPECT_EQ(Ulvo::ManualCoutdown(time), 0);
    EXPECT_EQ(Ulvo::ManualCoutdown(time), 1);
}

TEST(BriskDebug, ShowsLatestLines) {
    BriskDebug& log = BriskDebug::Instance();
    log.LogMessage("unseen", false);
    EXPECT_EQ(log.logMessage, "");
    log.enableLog = true;
    // 49 lines fill the page; the fiftieth message clears it before being added.
    for (int line = 1; line < 50; ++line) log.LogMessage("line", false);
    EXPECT_EQ(std::ranges::count(log.logMessage, '\n'), 49);
    log.LogMessage("next page", false);
    EXPECT_EQ(log.logMessage, "\nnext page");
    log.LogMessage("alone", true, false);
    EXPECT_EQ(Scene::Find("ScreenLogger")->GetInChildren<Text>()->text, "alone");
    Scene::Clear();
}

TEST(PlayerPrefsC, SavesImmediately) {
    FreshProfile profile;
    PlayerPrefsC::SetInt("league", 3);
    Preferences::Load();
    EXPECT_EQ(PlayerPrefsC::GetInt("league"), 3);
}

}   // namespace
