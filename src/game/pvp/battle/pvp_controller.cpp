#include "game/pvp/battle/pvp_controller.h"

#include "game/battle/player/ship_controller.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/pvp/battle/game_scene.h"
#include "game/pvp/match/online_game_controller.h"
#include "game/pvp/match/online_game_data_view.h"
#include "game/pvp/online_game_data.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/fader_scene.h"

COMPONENT(PvPController)

int PvPController::OwnStartWave() const { return StartWaveOf(ChosenShip()); }

int PvPController::MaxStartWave() {
    const int level = UIPlayerInfor::GetMaxLevelForEvolve(Static::maxEvolve);
    int wave = 1;
    for (int shipId = 0; shipId < OnlinePlayerInfor::shipCount; ++shipId)
        wave = std::max(wave, StartWaveOf({.shipId = shipId, .evolve = Static::maxEvolve, .level = level}));
    return wave;
}

// The scene loads without a fade, so that both players arrive together.
void PvPController::OnCreate() {
    GeneratedWavesController::OnCreate();
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::PvP);
    FaderScene::Instance().BeginFadeOut();
}

bool PvPController::HasMatchStarted() const { return OnlineGameData::Instance().IGameStarted; }

void PvPController::StartWaveLevel() {
    LoadFirstWave(OnlineGameData::Instance().wave);
    StartLevel();
}

// Nothing is drawn, so both players meet the same kinds of waves.
WaveGenerator::Choice PvPController::ChooseWave(BehaviorScript lastScript, Random&) const {
    const RandomBehavior& row = *std::ranges::find_if(
        randomBehaviors, [&](const RandomBehavior& each) { return each.behaviorScript != lastScript; });
    return {row.behaviorScript, row.waveType};
}

void PvPController::AddMatchScore(int points) {
    if (!IsOver()) GameScene::Instance()->AddScore(points);
}

bool PvPController::LoseLife() {
    GameScene& display = *GameScene::Instance();
    display.SetLife(display.life - 1);
    return display.life > 0;
}

void PvPController::OnShipDown() { OnlineGameController::Instance()->View().ShowResult(false); }

// A ship that is just flying back in turns its guns and its hit box on again.
void PvPController::OnBattleLeft() {
    for (Bullet* bullet : std::exchange(enemyBullets, {})) RemoveBullet(bullet);
    playerShip->ShipStopShooting();
    playerShip->shipOut = true;
}
