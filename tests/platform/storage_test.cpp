#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <set>

#include "harness/fresh_profile.h"
#include "platform/base/log.h"
#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/preferences.h"

namespace {

TEST(Preferences, KeepWhatWasSaved) {
    FreshProfile profile;
    Preferences::Set("SoundOn", 1);
    Preferences::Set("volume", 0.1f);
    Preferences::Set("name", "Zoë \"Ace\"\n\xFF!");   // the last byte but one is no letter
    Preferences::Set("gone", 1);
    Preferences::Delete("gone");
    Preferences::Save();
    Preferences::Set("SoundOn", 0);
    Preferences::Load();   // a new start without saving
    EXPECT_EQ(Preferences::Get("SoundOn", 7), 1);
    EXPECT_EQ(Preferences::Get("volume", 0.0f), 0.1f);
    EXPECT_EQ(Preferences::Get("name", ""), "Zoë \"Ace\"\n\uFFFD!");
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_EQ(Preferences::Get("name", 5), 5);
    EXPECT_EQ(Preferences::Get("missing", "none"), "none");
}

TEST(Preferences, SetAnUnreadableFileAside) {
    FreshProfile profile;
    std::string file = DataFolder() + "/preferences.json";
    for (std::string damaged : {"{\"00\": \"{gold", "[]"}) {
        ASSERT_TRUE(WriteFile(file, damaged));
        int faults = FaultCount();
        Preferences::Load();
        EXPECT_GT(FaultCount(), faults);
        Preferences::Set("SoundOn", 1);
        Preferences::Save();
    }
    EXPECT_EQ(ReadFile(file + ".damaged"), "{\"00\": \"{gold");
    EXPECT_EQ(ReadFile(file + ".damaged2"), "[]");
}

// Each round writes files of one letter, all of one length, until it is killed.
TEST(Files, AreWholeWheneverTheGameIsKilled) {
    FreshProfile profile;
    std::string file = DataFolder() + "/da/aa/ud.txt";
    constexpr size_t size = 300'000;
    std::set<char> seen;
    for (int round = 0; round < 30; ++round) {
        int begun[2];
        ASSERT_EQ(pipe(begun), 0);
        pid_t writer = fork();
        if (writer == 0) {
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1)) {
                WriteFile(file, std::string(size, letter));
                if (write(begun[1], "", 1) != 1) _exit(1);
            }
        }
        char signal;
        ASSERT_EQ(read(begun[0], &signal, 1), 1);   // the first file stands, the next one is on its way
        usleep(static_cast<useconds_t>(round * 143));
        kill(writer, SIGKILL);
        waitpid(writer, nullptr, 0);
        close(begun[0]);
        close(begun[1]);
        std::string text = ReadFile(file).value_or("");
        ASSERT_EQ(text.size(), size);
        ASSERT_EQ(text.find_first_not_of(text[0]), std::string::npos);
        seen.insert(text[0]);
    }
    EXPECT_GT(seen.size(), 1u);
}

TEST(Files, SayWhatCouldNotBeWritten) {
    FreshProfile profile;
    ASSERT_TRUE(WriteFile(DataFolder() + "/file", "text"));
    int faults = FaultCount();
    EXPECT_FALSE(WriteFile(DataFolder() + "/file/below", "text"));
    EXPECT_EQ(FaultCount(), faults + 1);
    EXPECT_EQ(ReadFile(DataFolder() + "/file"), "text");
}

}   // namespace
