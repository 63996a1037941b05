#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/data/game_data.h"
#include "game/data/static.h"

constexpr int shownEvolve = 3;       // a ship on trial flies in its last form
constexpr float lastPause = 1.25f;   // s, from the last wave to the fly-out

// The test flight: one fixed level with a ship or drone that the player needn't own. It can't be lost, pays nothing and
// ends in the hangar.
class ShipTestController : public GameController {
    bool isTestShip() const override { return true; }
    bool IsLastWave() const override { return false; }
    WaveTiming TimingOf(const GameWave& wave) const override;

    void Start() override { InitBattle(); }
    void ReportStart() override {}
    void StartChosenLevel() override;
    void LoadTestLevel(int levelNumber);
    Coroutine WaveEnd() override;
    void OnShipDown() override { playerShip->Revive(); }
    void LevelWin() override { UINaviInGame::Instance()->ShowPopupEndTestShip(); }
    void OnBattleLeft() override { UINaviInGame::Instance()->ShowPopupEndTestShip(); }

    int startWithLevel = -100;
    PROPERTIES(GameController, startWithLevel)
};

WaveTiming ShipTestController::TimingOf(const GameWave& wave) const {
    return {.showsSeconds = true, .isRated = GameController::TimingOf(wave).isRated};
}

void ShipTestController::StartChosenLevel() {
    if (Static::flags.testMode) UIInGame::Instance()->LoadLevelButton();
    else LoadTestLevel(startWithLevel);
}

void ShipTestController::LoadTestLevel(int levelNumber) {
    if (!PrepareLevel(levelNumber)) return;

    // A drone on trial escorts the first ship in its first form.
    const UIPlayerInfor& player = *UIPlayerInfor::Instance();
    if (player.currentTestDrone != DRONE_NAME::Empty) FlyShipIn({.shipId = 0, .evolve = 0, .level = 1});
    else FlyShipIn({.shipId = player.testShipId, .evolve = shownEvolve, .level = 1});
    PlayBattleSounds();
    Save().PlayLevel(levelNumber);
}

Coroutine ShipTestController::WaveEnd() {
    if (IsOver()) co_return;
    WaveType type = CurrentGameWave().waveType;
    bool wasBoss = IsFight(type), wasLast = GameController::IsLastWave();
    WaveController::Instance()->OnWaveEnd();
    int rating = StopWaveTiming();
    if (!wasLast && dropItemPauseCountDownWhileWaveEnd) powerupCountDownRate = 0;
    co_await Seconds(praiseDelay);

    if (!wasBoss) UIInGame::Instance()->WaveEndText(rating);
    if (wasLast) {
        if (!wasBoss) co_await Seconds(lastPause);
        co_return GameWin();
    }
    co_await Seconds(nextWaveDelay);
    co_await GoToNextWave();
    BeginWave();
}

COMPONENT(ShipTestController)
