#include <cstdio>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "backend/server_address.h"
#include "game/app/engine_settings.h"
#include "game/app/managers.h"
#include "game/core/app_settings.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/pvp/duel_config.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/session/check_live_time.h"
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
constexpr int lastForm = 4;

// What the command line asks for.
struct Launch {
    std::optional<int> level;
    int wave = 1;
    bool isHard = false;
    std::optional<std::string> fight;
    std::optional<SHIP_NAME> ship;
    int form = 1;
    std::optional<int> duelEntry;
    std::optional<std::string> scene;
    const ScreenPreview* screen = nullptr;
    std::optional<int> language;
    bool isFresh = false;
    bool changesServer = false;
    std::optional<backend::ServerAddress> server;   // none is the embedded service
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

template <class Enum>
Enum ParseEnum(const std::string& what, const std::string& name, Enum last) {
    std::string names;
    for (int value = 0; value <= static_cast<int>(last); ++value) {
        std::string candidate(EnumName(static_cast<Enum>(value)));
        if (FoldCase(candidate) == FoldCase(name)) return static_cast<Enum>(value);
        names += " " + candidate;
    }
    throw std::invalid_argument("unknown " + what + " \"" + name + "\"; choose from" + names);
}

int ParseLanguage(const std::string& name) {
    return static_cast<int>(ParseEnum("language", name, Localization::LanguageSetting::Portuguese));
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
        {"wave", "N", "with --level: start at this wave", [&](Value value) { launch.wave = ParseInteger(value, 1); }},
        {"fight", "ENEMY", "start at the first wave with this boss, miniboss or other enemy",
         [&](Value value) { launch.fight = value; }},
        {"hard", "", "with --level or --fight: use the hard levels", [&](Value) { launch.isHard = true; }},
        {"ship", "NAME", "fly this ship, such as Valiant",
         [&](Value value) { launch.ship = ParseEnum<SHIP_NAME>("ship", value, SHIP_NAME::CRYO); }},
        {"form", "N", "the ship's form, from 1 to 4", [&](Value value) { launch.form = ParseInteger(value, 1); }},
        {"duel", "N", "log in and search for a duel with the Nth entry; 1 is free",
         [&](Value value) { launch.duelEntry = ParseInteger(value, 1); }},
        {"scene", "NAME", "start in this scene", [&](Value value) { launch.scene = value; }},
        {"screen", "NAME", "open this screen or popup, with a temporary save",
         [&](Value value) { launch.screen = ParseScreen(value); }},
        {"screens", "", "list the names for --screen", [&](Value) { launch.printout = ListScreens(); }},
        {"language", "NAME", "switch to this language, such as Russian",
         [&](Value value) { launch.language = ParseLanguage(value); }},
        {"size", "WxH", "window size in pixels; 720x1280 by default", SetWindowSize},
        {"fresh", "", "play as a new player with a temporary save", [&](Value) { launch.isFresh = true; }},
        {"server", "ADDRESS", "join the server that ./serve printed, from now on; \"local\" goes back to this device",
         [&](Value value) {
             launch.changesServer = true;
             if (value != "local") launch.server = backend::ServerAddress::Parse(value);
         }},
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
        {"test-panel", "", "show the developer panels at start-up, at home and in battles",
         [](Value) { Static::flags.inTesting = true; }},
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
    if (launch.form > lastForm) throw std::invalid_argument("--form: the last form is " + std::to_string(lastForm));
    if (launch.fight && launch.level) throw std::invalid_argument("--fight cannot be combined with --level");
    const bool isStaged = launch.fight || launch.isHard || launch.ship || launch.wave > 1 || launch.form > 1;
    if (isStaged && !launch.fight && !launch.level)
        throw std::invalid_argument("--wave, --hard, --ship and --form need --level or --fight");
    if (isStaged) launch.isFresh = true;   // the real save must not gain ships or skipped waves
    if (launch.screen && (launch.scene || launch.level || launch.fight)) {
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

const Level* FindLevel(const Launch& launch, int number) {
    const GameData& data = *GameData::Instance();
    return (launch.isHard ? data.hardLevels : data.levels).Find(number);
}

// Finds the level and wave of an enemy's first appearance. Level 1 comes last, since its boss leaves early.
bool FindFight(Launch& launch) {
    auto search = [&](int number) {
        const Level* level = FindLevel(launch, number);
        for (size_t wave = 0; level && wave < level->levelWaves.size(); ++wave) {
            for (const auto& [_, enemy] : level->levelWaves[wave].enemyBinds) {
                if (FoldCase(enemy) != FoldCase(*launch.fight)) continue;
                launch.level = number;
                launch.wave = static_cast<int>(wave) + 1;
                return true;
            }
        }
        return false;
    };
    for (int number = 2; FindLevel(launch, number); ++number) {
        if (search(number)) return true;
    }
    return search(1);
}

void GiveShip(SHIP_NAME ship, int form) {
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    const int shipId = static_cast<int>(ship);
    keeper.AddUnlockShip(shipId, ship);
    while (keeper.GetShipEvolve(shipId) < form - 1 && keeper.EvolveShip(shipId)) {
    }
    keeper.SetCurrentSelectedShipId(shipId);
}

int Fail(const std::string& message) {
    LogError(message);
    Scene::Clear();
    return exitFailure;
}

int PlayBattle(Launch launch) {
    CreateManagers();
    StartOnline();
    if (launch.fight && !FindFight(launch)) return Fail("no campaign level has the enemy " + *launch.fight);
    const Level* level = FindLevel(launch, *launch.level);
    if (!level) return Fail("unknown level " + std::to_string(*launch.level));
    if (std::cmp_greater(launch.wave, level->levelWaves.size()))
        return Fail("unknown wave " + std::to_string(launch.wave));
    if (launch.ship || launch.form > 1) GiveShip(launch.ship.value_or(SHIP_NAME::VALIANT), launch.form);
    Static::flags.firstWave = launch.wave - 1;
    UIPlayerInfor::Instance()->SetCurrentLevel(*launch.level);
    UIPlayerInfor::Instance()->SetCurrentModePlay(launch.isHard ? MODE_PLAY::HARD_CAMPAIGN : MODE_PLAY::CAMPAIGN);
    return Application::Run(launch.isHard ? "SceneHardMode" : "SceneInGame", launch.script);
}

Coroutine EnterDuel(int entryIndex) {
    co_await Until{[] { return UIHomeController::IsOpen() && MyPlayFabManager::IsLoggedOnPlayFab(); }};
    UIHomeController::Instance()->OnClickPvP();
    TabPvPMode::Instance()->Entries().OnClickEntryButton(entryIndex);
}

int PlayDuel(int entry, const ScriptedRun& script) {
    CreateManagers();
    if (std::cmp_greater(entry, DuelConfig::Instance().entryButton.size()))
        return Fail("unknown entry " + std::to_string(entry));
    StartOnline();
    CheckLiveTime::isDailyGiftShowed = true;   // or the home screen's popups would cover the lobby
    UIPlayerInfor::Instance()->StartCoroutine(EnterDuel(entry - 1));
    return Application::Run("HomeScene", script);
}

int Play(const Launch& launch) {
    if (!SaveFiles::LockDataFolder()) {
        const char* message = "Skyrovant is already running. Close the other window first.";
        LogError(message);
        if (launch.script.frames == 0) Application::ShowErrorBox(message);
        return exitFailure;
    }
    if (launch.changesServer) OnlineService::ChooseServer(launch.server);
    if (launch.language) UILocalization::SetLanguage(*launch.language);
    if (launch.screen) return PlayPreview(*launch.screen, launch.script);

    if (launch.duelEntry) return PlayDuel(*launch.duelEntry, launch.script);
    if (launch.level || launch.fight) return PlayBattle(launch);
    // StartingScene loads the game data itself; any other start needs it loaded here.
    if (launch.scene) {
        CreateManagers();
        StartOnline();
    }
    return Application::Run(launch.scene.value_or("StartingScene"), launch.script);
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
