// Runs the game's executable, which is built next to the tests.

#include <gtest/gtest.h>
#include <sys/wait.h>

#include "game/core/app_settings.h"
#include "harness/fresh_profile.h"
#include "platform/io/files.h"

namespace {

namespace fs = std::filesystem;

struct CommandLine : testing::Test {
    // Returns the exit code and stores everything printed in `output`.
    int Run(const std::string& arguments, const std::string& environment = "SDL_VIDEODRIVER=offscreen") {
        // The environment is left unquoted, so that a case can pass several assignments or -u
        // options to env. A run that hangs is ended after 300 s with timeout's own exit code, 124,
        // and fails the test instead of blocking it.
        std::string command = "cd '" + profile.folder + "' && timeout 300 env " + environment + " \"" + game.string() +
                              "\" --fresh " + arguments + " > output 2>&1";
        int status = std::system(command.c_str());
        output = ReadFile(folder / "output").value_or("");
        // -1 is no exit code of a program, so a shell that was killed matches no expectation.
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    bool Printed(const std::string& text) const { return output.find(text) != std::string::npos; }

    FreshProfile profile;
    const fs::path folder = profile.folder;
    // Found through the running test's own path, so the tests work from any current folder. It is
    // not const because a test may put a copy in its place.
    fs::path game = fs::read_symlink("/proc/self/exe").replace_filename("skyrovant");
    const fs::path project = game.parent_path() / "../..";
    std::string output;
};

TEST_F(CommandLine, ExitCodesAndMessages) {
    struct Case {
        std::string arguments;
        int exitCode;
        std::string message;
        std::string environment = "SDL_VIDEODRIVER=offscreen";
    };
    // Code 2 is for options that are wrong in themselves, and 1 for well-formed ones that cannot
    // be carried out: --wave 2 without a level gives 2, but --level 2 --wave 40 gives 1. In the
    // cases near the end the environment causes the failure; no folder can be created in /proc,
    // for example.
    const Case cases[] = {
        {"--help", 0, "--level N"},
        {"--version", 0, AppSettings::Instance().version},
        {"--components Worker", 0, "Worker"},
        {"--frames 5 --verbose", 0, "Asset Loader Init"},
        {"--levle 2", 2, "unknown option --levle"},
        {"--f", 2, "unknown option --f"},
        {"level", 2, "unexpected argument level"},
        {"--level", 2, "--level needs a value"},
        {"--frames 10x", 2, "--frames: expected an integer"},
        {"--frames 0", 2, "--frames: expected an integer"},
        {"--server localhost", 2, "--server: expected an address like wss://"},
        {"--frames 1 --finger 1:left", 2, "--finger: expected a touch"},
        {"--picture a.png", 2, "need --frames"},
        {"--screens", 0, "\nsettings\n"},
        {"--screen nowhere", 2, "unknown screen"},
        {"--screen quit --level 2", 2, "cannot be combined"},
        {"--language German", 2, "unknown language"},
        {"--size 720", 2, "expected a size"},
        {"--wave 2", 2, "need --level"},
        {"--level 2 --ship Sloop", 2, "unknown ship"},
        {"--level 2 --wave 40", 1, "unknown wave 40"},
        {"--fight Nobody", 1, "no campaign level"},
        {"--fight Roach --hard", 1, "no hard level"},
        {"--fight diptera --form 4 --frames 60", 0, ""},
        {"--level 999", 1, "unknown level 999"},
        {"--frames 5 --scene Nowhere", 1, "Scenes/Nowhere"},
        {"--frames 5 --picture missing/a.png", 1, "missing/a.png: cannot write"},
        {"--frames 5", 1, "cannot create a window", "SDL_VIDEODRIVER=dummy"},
        {"--frames 5", 1, "cannot create a temporary folder", "TMPDIR=/proc"},
        {"", 1, "no display", "-u SDL_VIDEODRIVER -u DISPLAY -u WAYLAND_DISPLAY -u XDG_RUNTIME_DIR"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.environment + " skyrovant " + test.arguments);
        EXPECT_EQ(Run(test.arguments, test.environment), test.exitCode) << output;
        EXPECT_TRUE(Printed(test.message)) << output;
    }
}

TEST_F(CommandLine, BrokenPrefabFailsScriptedRun) {
    // A copy of the game whose own Resources folder holds only the broken file; the rest is found through the links.
    fs::copy_file(game, folder / "skyrovant");
    // From here on Run starts the copy. `project` was worked out from the original path when the
    // fixture was built, so the links below still lead to the real folders.
    game = folder / "skyrovant";
    WriteFile(folder / "Resources/Prefabs/Others/WaveController.json", R"({ "Misspelt": {} })");
    fs::create_directory(folder / "tests");
    fs::create_directory_symlink(project / "Resources", folder / "tests/Resources");
    fs::create_directory_symlink(project / "build", folder / "build");
    // The scene itself is valid. Only the prefab it refers to has an unknown key, so the failure
    // must come from loading that.
    WriteFile(folder / "Resources/Scenes/Broken.json",
              R"({ "children": [{ "name": "Waves", "from": "Prefabs/Others/WaveController" }] })");

    EXPECT_EQ(Run("--frames 5 --scene Broken"), 1) << output;
    EXPECT_TRUE(Printed("Misspelt")) << output;
}

// Gives the slow test a suite name of its own, by which a filter can select it or leave it out.
struct LongCommandLine : CommandLine {};

// With a fixed seed, the same options give the same file.
TEST_F(LongCommandLine, ScreenAndLanguageChangeThePicture) {
    // Each call overwrites the same file and returns its bytes. The exit code is checked too,
    // since after a failed run the previous picture would still be there.
    auto picture = [&](const std::string& arguments) {
        fs::path file = folder / "screen.png";
        EXPECT_EQ(Run("--seed 1 --frames 45 --size 90x210 --picture '" + file.string() + "' " + arguments), 0)
            << output;
        return ReadFile(file).value_or("");
    };
    std::string quit = picture("--screen quit");
    constexpr size_t pngSizeOffset = 16;   // width and height, as big-endian 32-bit integers
    // A PNG starts with 8 bytes of signature, then 4 of length and 4 of chunk type, which makes
    // 16. 210 does not fit a signed char, so it needs the cast.
    EXPECT_EQ(quit.substr(pngSizeOffset, 8), std::string({0, 0, 0, 90, 0, 0, 0, char(210)}));
    // Compared inside EXPECT_FALSE, since EXPECT_NE would print both binary files on failure.
    EXPECT_FALSE(quit == picture("--screen news"));
    EXPECT_FALSE(quit == picture("--screen quit --language korean"));
}

// Leaves its screenshots in build/pictures.
TEST_F(CommandLine, FirstMinuteRunsSilently) {
    // The game does not create missing folders for a picture; it fails with "cannot write", as one
    // of the cases above expects.
    fs::create_directories(project / "build/pictures");
    std::string picture = project / "build/pictures/first-minute.png";
    EXPECT_EQ(Run("--seed 1 --frames 3600 --finger weave --every 600 --picture \"" + picture + "\""), 0) << output;
    // The first test sees "Asset Loader" under --verbose, so its absence here shows that such
    // messages stay off by default.
    for (const char* debugMessage : {"Asset Loader", "swing"}) EXPECT_FALSE(Printed(debugMessage)) << output;
}

}   // namespace
