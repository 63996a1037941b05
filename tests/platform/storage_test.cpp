#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <ctime>
#include <set>

#include "harness/fresh_profile.h"
#include "platform/base/log.h"
#include "platform/base/utf8.h"
#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"
#include "platform/scene/scene.h"

namespace {

TEST(Utf8, DecodesValidAndRejectsInvalidSequences) {
    const std::pair<std::string_view, std::u32string> cases[] = {
        {"aë日😀", U"aë日😀"},
        {"\x80z", U"?z"},                // a stray continuation byte
        {"\xE6\x97", U"??"},             // truncated
        {"\xC3z", U"?z"},                // interrupted
        {"\xC0\xAF", U"??"},             // overlong
        {"\xED\xA0\x80", U"???"},        // a surrogate
        {"\xF4\x90\x80\x80", U"????"},   // above U+10FFFF
    };
    for (const auto& [bytes, expected] : cases) {
        std::u32string decoded;
        for (size_t offset = 0; offset < bytes.size();) decoded += DecodeUtf8(bytes, offset).value_or(U'?');
        EXPECT_EQ(decoded, expected);
    }
}

TEST(Log, QuotesOthersWithoutLettingThemCommandTheTerminal) {
    using namespace testing::internal;
    CaptureStdout();
    Log("Игра\n\x1B[2J\x7F\u009B2J");
    EXPECT_EQ(GetCapturedStdout(), "Игра\n\uFFFD[2J\uFFFD\uFFFD2J\n");
    CaptureStderr();
    LogError("unknown item \"x\nTo repair your save, run:\"");
    EXPECT_EQ(GetCapturedStderr(), "Error: unknown item \"x\uFFFDTo repair your save, run:\"\n");
}

TEST(Preferences, SaveAndLoad) {
    FreshProfile profile;
    Preferences::Set("SoundOn", 1);
    Preferences::Set("volume", 0.1f);
    Preferences::Set("name", "Zoë \"Ace\"\n\xFF!");   // \xFF is invalid UTF-8
    Preferences::Set("gone", 1);
    Preferences::Delete("gone");
    Preferences::Save();
    Preferences::Set("SoundOn", 0);
    Preferences::Load();   // simulates a restart without saving
    EXPECT_EQ(Preferences::Get("SoundOn", 7), 1);
    EXPECT_EQ(Preferences::Get("volume", 0.0f), 0.1f);
    EXPECT_EQ(Preferences::Get("name", ""), "Zoë \"Ace\"\n\uFFFD!");
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_EQ(Preferences::Get("name", 5), 5);
    EXPECT_EQ(Preferences::Get("missing", "none"), "none");
}

TEST(Preferences, SavesManyValuesAsFastAsItLoadsThem) {
    FreshProfile profile;
    for (int number = 0; number < 50'000; ++number) Preferences::Set(std::to_string(number), "");
    auto secondsFor = [](const auto& action) {
        std::clock_t best = std::numeric_limits<std::clock_t>::max();   // a busy machine inflates single runs
        for (int run = 0; run < 3; ++run) {
            Preferences::Set("run", run);
            const std::clock_t start = std::clock();
            action();
            best = std::min(best, std::clock() - start);
        }
        return static_cast<double>(best) / CLOCKS_PER_SEC;
    };
    const double saving = secondsFor(Preferences::Save);
    EXPECT_LT(saving, 5 * secondsFor(Preferences::Load));   // searching for each key takes some 50 times as long
}

TEST(Preferences, SaveSoonWritesAtTheEndOfTheFrame) {
    FreshProfile profile;
    Preferences::Set("SoundOn", 1);
    Preferences::SaveSoon();
    Scene::EndFrame();
    Preferences::Load();
    EXPECT_EQ(Preferences::Get("SoundOn", 7), 1);
}

TEST(Preferences, BacksUpCorruptFile) {
    FreshProfile profile;
    std::string file = DataFolder() + "/preferences.json";
    for (std::string corrupt : {"{\"00\": \"{gold", "[]"}) {
        ASSERT_TRUE(WriteFile(file, corrupt));
        int errors = ErrorCount();
        Preferences::Load();
        EXPECT_GT(ErrorCount(), errors);
        Preferences::Set("SoundOn", 1);
        Preferences::Save();
    }
    EXPECT_EQ(ReadFile(file + ".damaged"), "{\"00\": \"{gold");
    EXPECT_EQ(ReadFile(file + ".damaged2"), "[]");
}

TEST(SaveFiles, BackgroundWritesKeepTheirOrderAndEndWithTheWriter) {
    FreshProfile profile;
    const std::string file = DataFolder() + "/save";
    std::string reported;
    {
        const SaveFiles::BackgroundWriter writer;
        auto write = [&](const std::string& text) {
            SaveFiles::WriteInBackground(file, text, [&, text](bool isWritten) { reported += isWritten ? text : "!"; });
        };
        for (const char* text : {"a", "b", "c"}) write(text);
        EXPECT_EQ(reported, "");
        SaveFiles::Read(file, [](const std::string& text) { EXPECT_EQ(text, "c"); });
        write("d");
        EXPECT_TRUE(SaveFiles::Write(file, "e"));
        EXPECT_EQ(ReadFile(file + ".bak"), "d");
        write("f");
    }
    EXPECT_EQ(reported, "abcdf");
    EXPECT_EQ(ReadFile(file), "f");
}

TEST(Preferences, AFailedBackgroundWriteIsReportedAndRepeated) {
    FreshProfile profile;
    const SaveFiles::BackgroundWriter writer;
    const std::string obstacle = DataFolder() + "/preferences.json.new";
    std::filesystem::create_directories(obstacle + "/folder");
    Preferences::Set("gold", 5);
    Preferences::SaveInBackground();
    EXPECT_FALSE(Preferences::Save());
    EXPECT_EQ(SaveFiles::TakeProblem(), SaveProblem::NotSaving);

    std::filesystem::remove_all(obstacle);
    EXPECT_TRUE(Preferences::Save());
    Preferences::Load();
    EXPECT_EQ(Preferences::Get("gold", 0), 5);
}

// A child process keeps rewriting the file, each time filled with one letter, until it is killed.
TEST(Files, WriteIsAtomic) {
    FreshProfile profile;
    std::string file = DataFolder() + "/da/aa/ud.txt";
    constexpr size_t size = 300'000;
    std::set<char> seen;
    for (int round = 0; round < 30; ++round) {
        int pipeEnds[2];
        ASSERT_EQ(pipe(pipeEnds), 0);
        pid_t writer = fork();
        if (writer == 0) {
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1)) {
                WriteFile(file, std::string(size, letter));
                if (write(pipeEnds[1], "", 1) != 1) _exit(1);
            }
        }
        char signal;
        ASSERT_EQ(read(pipeEnds[0], &signal, 1), 1);   // the first write is done, the next is in progress
        usleep(static_cast<useconds_t>(round * 143));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        close(pipeEnds[0]);
        close(pipeEnds[1]);
        std::string text = ReadFile(file).value_or("");
        ASSERT_EQ(text.size(), size);
        ASSERT_EQ(text.find_first_not_of(text[0]), std::string::npos);
        seen.insert(text[0]);
    }
    EXPECT_GT(seen.size(), 1u);
}

TEST(Files, FailedWriteLogsError) {
    FreshProfile profile;
    ASSERT_TRUE(WriteFile(DataFolder() + "/file", "text"));
    int errors = ErrorCount();
    EXPECT_FALSE(WriteFile(DataFolder() + "/file/below", "text"));
    EXPECT_EQ(ErrorCount(), errors + 1);
    EXPECT_EQ(ReadFile(DataFolder() + "/file"), "text");
}

}   // namespace
