/*
 * Parses the command line, picks the data folder and starts one of several kinds of run: a screen
 * preview, a duel, a battle, a named scene or the normal start. Play locks the data folder and
 * applies the server and language before it branches, because the managers created in the branches
 * depend on them. Each branch sets up its state and hands over to Application::Run, whose result
 * becomes the exit code. Failures found before that are logged and return early.
 */
#include <cstdio>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "game/app/engine_settings.h"
#include "game/app/launch.h"
#include "game/app/managers.h"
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
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/resources.h"
#include "platform/io/save_files.h"

namespace {

// A wrong command line gives 2, and a failure after parsing gives 1, so scripts can tell them
// apart.
constexpr int exitFailure = 1, exitUsage = 2;

// Takes a pointer to the registry's entry, which must stay valid until the delay has passed.
Coroutine OpenAfterSceneLoad(const ScreenPreview* preview) {
    co_await RealSeconds{ScreenPreview::openDelay};
    preview->open();
}

// The managers come first, as Prepare and the UIPlayerInfor that runs the coroutine need them. The
// coroutine is queued before Run because Run returns only when the game ends.
int PlayPreview(const ScreenPreview& preview, const ScriptedRun& script) {
    CreateManagers();
    preview.Prepare();
    UIPlayerInfor::Instance()->StartCoroutine(OpenAfterSceneLoad(&preview));   // its owner must outlive the scene
    return Application::Run(preview.scene, script);
}

// Returns null for an unknown number, which FindFight uses to detect the end of the list.
const Level* FindLevel(const Launch& launch, int number) {
    const GameData& data = *GameData::Instance();
    return (launch.isHard ? data.hardLevels : data.levels).Find(number);
}

// Finds the level and wave of an enemy's first appearance. Level 1 comes last, since its boss leaves early.
bool FindFight(Launch& launch) {
    // On a match this writes the level and wave into `launch`, replacing a wave given on the
    // command line. Waves count from 1 there, so index 0 becomes wave 1. A missing level simply
    // counts as no match.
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
    // Stops at the first number without a level, so levels must be numbered without gaps to be
    // searched.
    for (int number = 2; FindLevel(launch, number); ++number) {
        if (search(number)) return true;
    }
    return search(1);
}

void GiveShip(SHIP_NAME ship, int form) {
    DataKeeper& keeper = Save();
    const int shipId = static_cast<int>(ship);
    keeper.AddUnlockShip(shipId, ship);
    // Forms count from 1 and evolutions from 0: form 3 needs two evolutions. The work is done in
    // the condition, which also ends the loop when EvolveShip refuses.
    while (keeper.GetShipEvolve(shipId) < form - 1 && keeper.EvolveShip(shipId)) {
    }
    keeper.SetCurrentSelectedShipId(shipId);
}

// Its callers have already created the managers but won't reach Application::Run, so the scene is
// cleared here before the program exits.
int Fail(const std::string& message) {
    LogError(message);
    Scene::Clear();
    return exitFailure;
}

// Works on its own copy of the Launch, since FindFight fills in the level and wave. After that
// step `level` has a value, whether it came from --level or from the search.
int PlayBattle(Launch launch) {
    CreateManagers();
    StartOnline();
    if (launch.fight && !FindFight(launch))
        return Fail((launch.isHard ? "no hard level has the enemy " : "no campaign level has the enemy ") +
                    *launch.fight);
    const Level* level = FindLevel(launch, *launch.level);
    if (!level) return Fail("unknown level " + std::to_string(*launch.level));
    // std::cmp_greater compares the signed wave with the unsigned size without converting either.
    // With 5 waves, 5 is accepted and 6 is refused.
    if (std::cmp_greater(launch.wave, level->levelWaves.size()))
        return Fail("unknown wave " + std::to_string(launch.wave));
    // A form without a ship applies to the Valiant. With neither option, the ship selected in the
    // save is used.
    if (launch.ship || launch.form > 1) GiveShip(launch.ship.value_or(SHIP_NAME::VALIANT), launch.form);
    Static::flags.firstWave = launch.wave - 1;
    UIPlayerInfor::Instance()->SetCurrentLevel(*launch.level);
    UIPlayerInfor::Instance()->SetCurrentModePlay(launch.isHard ? MODE_PLAY::HARD_CAMPAIGN : MODE_PLAY::CAMPAIGN);
    return Application::Run(launch.isHard ? "SceneHardMode" : "SceneInGame", launch.script);
}

Coroutine EnterDuel(int entryIndex) {
    // Both conditions are needed: the button exists only on the open home screen, and the search
    // needs a logged-in account.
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
    // The command line counts entries from 1, the buttons from 0.
    UIPlayerInfor::Instance()->StartCoroutine(EnterDuel(entry - 1));
    return Application::Run("HomeScene", script);
}

int Play(const Launch& launch) {
    // Taken before any save is read or written, so two running games can't overwrite each other's
    // files.
    if (!SaveFiles::LockDataFolder()) {
        const std::string message = UILocalization::GetLocalizedValue("txt_already_running");
        LogError(message);
        // Scripted runs get no error box, as nobody may be there to close it.
        if (launch.script.frames == 0) Application::ShowErrorBox(message);
        return exitFailure;
    }
    Static::flags.hasWallet = !Static::flags.inTesting;
    // Has to come before StartOnline, which creates the clients that connect to the chosen server.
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

// Redirects the data folder and reloads the preferences from it before Play, so that nothing from
// the player's real folder is used or changed. The folder is deleted after Play returns, also when
// it returns an error code.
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
    // Comes before parsing, since options such as --size already act on the engine.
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
