#include <cstdio>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "game/app/engine_settings.h"
#include "game/app/managers.h"
#include "game/core/app_settings.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "platform/app/application.h"
#include "platform/app/command_line.h"
#include "platform/graphics/window.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/resources.h"
#include "platform/io/save_files.h"
#include "platform/scene/describe.h"

namespace {

constexpr int exitFailure = 1, exitUsage = 2;

// What the command line asks for.
struct Launch {
    std::optional<int> level;
    std::optional<std::string> scene;
    const ScreenPreview* screen = nullptr;
    std::optional<int> language;
    bool isFresh = false;
    ScriptedRun script;
    std::optional<std::string> printout;   // printed instead of playing
};

const ScreenPreview* ParseScreen(const std::string& name) {
    if (const ScreenPreview* preview = ScreenPreview::Find(name)) return preview;
    throw std::invalid_argument("unknown screen \"" + name + "\"; --screens lists the names");
}

std::string ListScreens() {
    std::string names;
    for (const ScreenPreview& preview : ScreenPreview::All()) names += preview.name + "\n";
    return names;
}

int ParseLanguage(const std::string& name) {
    std::string names;
    for (int language = 0; language <= static_cast<int>(Localization::LanguageSetting::Portuguese); ++language) {
        std::string candidate(EnumName(static_cast<Localization::LanguageSetting>(language)));
        if (FoldCase(candidate) == FoldCase(name)) return language;
        names += " " + candidate;
    }
    throw std::invalid_argument("unknown language \"" + name + "\"; choose from" + names);
}

void SetWindowSize(const std::string& size) {
    size_t separator = size.find('x');
    if (separator == std::string::npos)
        throw std::invalid_argument("expected a size like 720x1680, got \"" + size + "\"");
    Window::Resize(ParseInteger(size.substr(0, separator), 1), ParseInteger(size.substr(separator + 1), 1));
}

std::string Usage();

std::vector<CommandLineOption> Options(Launch& launch) {
    using Value = const std::string&;
    return {
        {"level", "N", "start in a battle at this campaign level",
         [&](Value value) { launch.level = ParseInteger(value, 1); }},
        {"scene", "NAME", "start in this scene", [&](Value value) { launch.scene = value; }},
        {"screen", "NAME", "open this screen or popup, with a temporary save",
         [&](Value value) { launch.screen = ParseScreen(value); }},
        {"screens", "", "list the names for --screen", [&](Value) { launch.printout = ListScreens(); }},
        {"language", "NAME", "switch to this language, such as Russian",
         [&](Value value) { launch.language = ParseLanguage(value); }},
        {"size", "WxH", "window size in pixels; 720x1280 by default", SetWindowSize},
        {"fresh", "", "play as a new player with a temporary save", [&](Value) { launch.isFresh = true; }},
        {"frames", "N", "run N frames as fast as possible, then exit; fails if an error was logged",
         [&](Value value) { launch.script.frames = ParseInteger(value, 1); }},
        {"finger", "SCRIPT", R"(scripted touch input: "1:0,-3 2.5:1.5,-3 4:up" (seconds:x,y), or "weave")",
         [&](Value value) { launch.script.touchScript = ScriptedRun::ParseTouchScript(value); }},
        {"picture", "FILE", "save the last frame as a PNG; SDL_VIDEODRIVER=offscreen needs no display",
         [&](Value value) { launch.script.screenshot = value; }},
        {"every", "N", "also save a screenshot every N frames",
         [&](Value value) { launch.script.screenshotInterval = ParseInteger(value, 1); }},
        {"seed", "N", "seed the random number generators",
         [](Value value) { SeedRandomGenerators(ParseInteger<uint64_t>(value, 0)); }},
        {"test-panel", "", "show the developer panel in battles", [](Value) { Static::flags.inTesting = true; }},
        {"verbose", "", "print debug messages too", [](Value) { SetLogLevel(LogLevel::Debug); }},
        {"components", "[FILTER]", "list the components available to prefabs",
         [&](Value value) { launch.printout = DescribeComponents(value); }},
        {"version", "", "print the version",
         [&](Value) { launch.printout = "skyrovant " + AppSettings::Instance().version + "\n"; }},
        {"help", "", "print this help", [&](Value) { launch.printout = Usage(); }},
    };
}

std::string Usage() {
    Launch unused;
    return "usage: skyrovant [options]\n" + DescribeOptions(Options(unused));
}

// Throws std::invalid_argument.
Launch ParseLaunch(int argc, char** argv) {
    Launch launch;
    ParseCommandLine(argc, argv, Options(launch));
    const ScriptedRun& script = launch.script;
    if (script.frames == 0 && (!script.screenshot.empty() || !script.touchScript.empty())) {
        throw std::invalid_argument("--picture and --finger need --frames");
    }
    if (launch.screen && (launch.scene || launch.level)) {
        throw std::invalid_argument("--screen cannot be combined with --scene or --level");
    }
    if (launch.screen) launch.isFresh = true;   // previews overwrite the player's progress
    return launch;
}

Coroutine OpenAfterSceneLoad(const ScreenPreview* preview) {
    co_await RealSeconds{ScreenPreview::openDelay};
    preview->open();
}

int PlayPreview(const ScreenPreview& preview, const ScriptedRun& script) {
    CreateManagers();
    preview.Prepare();
    UIPlayerInfor::Instance()->StartCoroutine(OpenAfterSceneLoad(&preview));   // its owner must outlive the scene
    return Application::Run(preview.scene, script);
}

int Play(const Launch& launch) {
    if (!SaveFiles::LockDataFolder()) {
        const char* message = "Skyrovant is already running. Close the other window first.";
        LogError(message);
        if (launch.script.frames == 0) Application::ShowErrorBox(message);
        return exitFailure;
    }
    if (launch.language) UILocalization::SetLanguage(*launch.language);
    if (launch.screen) return PlayPreview(*launch.screen, launch.script);

    // StartingScene loads the game data itself; any other start needs it loaded here.
    if (launch.scene || launch.level) CreateManagers();
    if (!launch.level) return Application::Run(launch.scene.value_or("StartingScene"), launch.script);

    if (!GameData::Instance()->levels.Find(*launch.level)) {
        LogError("unknown level " + std::to_string(*launch.level));
        Scene::Clear();
        return exitFailure;
    }
    UIPlayerInfor::Instance()->SetCurrentLevel(*launch.level);
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    return Application::Run("SceneInGame", launch.script);
}

int PlayAsNewPlayer(const Launch& launch) {
    std::string folder = CreateTempFolder();
    SetDataFolder(folder);
    Preferences::Load();
    int exitCode = Play(launch);
    std::filesystem::remove_all(folder);
    return exitCode;
}

}   // namespace

int main(int argc, char** argv) {
    SetEngineSettings(GameEngineSettings());
    Launch launch;
    try {
        launch = ParseLaunch(argc, argv);
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "skyrovant: %s\n%s", error.what(), Usage().c_str());
        return exitUsage;
    }
    if (launch.printout) return std::fputs(launch.printout->c_str(), stdout) < 0 ? exitFailure : 0;
    try {
        return launch.isFresh ? PlayAsNewPlayer(launch) : Play(launch);
    } catch (const std::system_error& error) {
        LogError(error.what());
        return exitFailure;
    }
}
