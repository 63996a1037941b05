// Victory, defeat and dynamic difficulty.

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/waves/wave_controller.h"
#include "game/core/player_prefs_c.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/session/check_live_time.h"
#include "game/ui/fader_scene.h"

namespace {

constexpr int phaseAfterLast = 4;   // reported when the boss is already gone

}   // namespace

// Victory

void GameController::GameWin() {
    // FlyingOut already counts as game over, so a repeated call can't start a second fly-out. A
    // win can also arrive during the revive offer. The state then moves on to FlyingOut,
    // ReviveShip leaves it there and LoseBattle does nothing.
    if (gameOver()) return;
    state = BattleState::FlyingOut;
    StartCoroutine(playerShip->ToInfinityAndBeyond());
    UINaviInGame::Instance()->ShowPopupQuestInGame();
    Lvl1(0, 11);
}

void GameController::LevelWin() {
    // Tests IsOver rather than gameOver, because FlyingOut is the normal state here and gameOver
    // would reject every victory.
    if (IsOver()) return;
    state = BattleState::Won;
    UINaviInGame* popups = UINaviInGame::Instance();
    // The gold picked up comes first, and the level reward is a second entry only if the level
    // wasn't passed before. With 120 collected and a reward of 300, the list is {120, 300} on a
    // first win and {120} on a replay.
    std::vector<int> gold{collectedGold};
    if (!popups->isLevelPassed()) gold.push_back(currentLevel.levelReward);
    // Great ratings count as cool too, so a level of 10 waves needs a count of 10. The hoarder
    // test below also holds when none was placed, as 0 equals 0.
    bool allCool = coolRatingCount == static_cast<int>(waveLists.size());
    popups->ShowPopupVictory(true, allCool, killedHoarder == totalHoarder, gold);
}

// Defeat

void GameController::GameLose() {
    // A further call during the revive offer is ignored, so one death can't open two popups.
    if (state == BattleState::Fighting) OnShipDown();   // after a win the ship revives by itself and flies out
}

void GameController::OnShipDown() {
    // In these cases the ship revives at once, without an offer: in test mode, when the last wave
    // is as good as won, and in level 1 outside hard mode.
    if (Static::flags.testMode || isGameEnd() || (currentLevel.levelNumber == 1 && !isHardMode())) {
        return playerShip->Revive();
    }
    OfferRevive(Progress());
    AnalyticInGame::Die(currentWaveIndex + 1);
    if (CurrentGameWave().waveType != WaveType::Boss) return;
    const BaseEnemy* boss = FindBoss();
    // PhaseIndex counts from 0 and the report from 1, so index 2 is reported as 3.
    AnalyticInGame::DieAtBossPhase(boss ? boss->PhaseIndex() + 1 : phaseAfterLast);
}

void GameController::OfferRevive(float progress) {
    // Set before the popup opens, so that CanPause is already false and GameLose is ignored while
    // the player decides.
    state = BattleState::ReviveOffer;
    UINaviInGame::Instance()->ShowPopupDieCownDown(progress);
}

void GameController::ReviveShip() {
    // Only an open offer returns to Fighting. A ship that dies while flying out is revived too,
    // but the battle stays won.
    if (state == BattleState::ReviveOffer) state = BattleState::Fighting;
    playerShip->Revive();
}

void GameController::LoseBattle(bool surrendered) {
    // A battle that is already won can't be lost any more, hence gameOver and not IsOver.
    if (gameOver()) return;
    StopFighting(BattleState::Lost);
    OnBattleLost(surrendered);
}

void GameController::LeaveBattle() {
    // Leaving is still possible while the ship flies out. The state then becomes Left, so a later
    // LevelWin returns without showing a victory.
    if (IsOver()) return;
    StopFighting(BattleState::Left);
    OnBattleLeft();
}

// The scene runs on behind the defeat popup or the fade, but nothing more may happen in it.
void GameController::StopFighting(BattleState end) {
    // Comes first, so that a GameWin, GameLose or LevelWin triggered by the steps below finds the
    // battle over and returns.
    state = end;
    waveTiming = false;
    // A coroutine or delayed call that is still pending could otherwise begin another wave behind
    // the popup.
    StopCoroutines();
    CancelCalls();
    WaveController::Instance()->OnWaveEnd();
    // Bypasses RemoveEnemy, so clearing the screen gives no gold or pickups and posts no WaveEnd.
    ClearAllEnemy();
    playerShip->DisableAllHitBox();
    UINaviInGame::Instance()->HideWarning();
}

void GameController::OnBattleLost(bool surrendered) {
    if (surrendered) FailScorePlayerSurrender();
    AnalyticDataCollector::LevelEnd();
    AnalyticDataCollector::EndCampaign(false, 0, 0, 0, 0, isHardMode());
    UINaviInGame::Instance()->ShowPopupLose();
}

void GameController::OnBattleLeft() {
    AnalyticDataCollector::LevelEnd();
    UINaviInGame::Instance()->ReportLevelEnd("exit", 0, "levelmap");
    AnalyticDataCollector::mapDirectPoint = DirectPoint::endlevel;
    bool hasNewUnlock = CheckLiveTime::CheckHasNewUnLockProgress();
    FaderScene::Instance().GotoScreen(hasNewUnlock ? SCREEN_NAME::HOME : SCREEN_NAME::LEVELMAP);
}

// Finds the first live boss in spawn order, or null. A MiniBoss doesn't count.
const BaseEnemy* GameController::FindBoss() const {
    auto found = std::ranges::find(enemies, EnemyType::Boss, &BaseEnemy::enemyType);
    return found == enemies.end() ? nullptr : *found;
}

// Completed waves plus the fraction of the current one, divided by the number of waves. At index 3
// of 10, with 5 of 20 enemies left, this is (3 + 0.75) / 10 = 0.375. A boss wave goes by the
// boss's lost health instead.
float GameController::Progress() const {
    const GameWave& wave = CurrentGameWave();
    const Formation* formation = GameData::Instance()->formations.Find(wave.formationName);
    // Stays 1 if the boss is already gone or the wave has no enemies, so such a wave counts as
    // complete.
    float waveProgress = 1;
    if (formation && formation->waveType == WaveType::Boss) {
        if (const BaseEnemy* boss = FindBoss()) waveProgress = 1 - boss->health.GetHealthLeftPercent();
    } else if (!wave.enemies.empty()) {
        waveProgress = 1 - static_cast<float>(enemies.size()) / static_cast<float>(wave.enemies.size());
    }
    // Clamped because minions can push the enemy count above the wave's own.
    return (static_cast<float>(currentWaveIndex) + std::clamp(waveProgress, 0.0f, 1.0f)) /
           static_cast<float>(std::max<size_t>(waveLists.size(), 1));
}

// Dynamic difficulty

void GameController::InitDynamicDifficulty(int level) {
    levelStar = Save().GetStarRatingByLevel(level, isHardMode());
    useDynamicDifficulty = levelStar < 3 && PlayerPrefsC::GetInt(Static::usedynamicdifficulty) == 1;
    // Both values are reset before the early return, so a level without dynamic difficulty doesn't
    // inherit the bonus of the level before.
    levelFailScore = 0;
    dynamicDifBonusMod = 1;
    if (!useDynamicDifficulty) return;
    levelFailScore = Save().GetLevelFailScore(level, isHardMode());
    dynamicDifBonusModMax = PlayerPrefsC::GetInt(Static::dynamicbonusmax, 2);
    if (dynamicDifBonusModMax >= 2 && dynamicDifBonusModMax <= 4) {
        // Scales the step so that each of these caps is reached at the same fail score of 50: 0.02
        // per point for a cap of 2, 0.04 for 3 and 0.06 for 4.
        dynamicBonusPerScore = 0.02f * static_cast<float>(dynamicDifBonusModMax - 1);
    }
    SetBonusMod();
}

void GameController::SetBonusMod() {
    // With a cap of 3 and a fail score of 20, the multiplier is 1 + 0.04 * 20 = 1.8. DropItem
    // applies it to the current drop rate.
    dynamicDifBonusMod = std::min(1 + dynamicBonusPerScore * static_cast<float>(levelFailScore),
                                  static_cast<float>(dynamicDifBonusModMax));
}

void GameController::AddFailScore(int score) {
    levelFailScore = Save().UpdateFailScore(currentLevelNumber, score, isHardMode());
}

void GameController::FailScorePlayerSurrender() {
    if (!useDynamicDifficulty) return;
    // Giving up later weighs more: a surrender in the sixth wave, index 5, adds 6 points.
    AddFailScore(currentWaveIndex + 1);
    SetBonusMod();
}

void GameController::FailScoreRevive(bool useCrystal, int crystalCount) {
    if (!useDynamicDifficulty) return;
    // A revive paid with 5 crystals adds 10 points, any other revive just 1.
    AddFailScore(useCrystal ? 2 * crystalCount : 1);
    SetBonusMod();
}

void GameController::FailScorePassLevel(int starCount) {
    if (!useDynamicDifficulty) return;
    // Three stars erase the score, and fewer take off half of it, rounded down: a score of 7 is
    // lowered by 3, and a score of 1 stays as it is.
    if (starCount == 3) Save().DeleteLevelFailScore(currentLevelNumber, isHardMode());
    else AddFailScore(-(levelFailScore / 2));
}
