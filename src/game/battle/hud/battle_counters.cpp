/*
 * Polls the battle in each update and shows its gold, wave and remaining time. Gold catches up
 * over several frames, while the time bar switches from one sprite to the other once coolTime has
 * passed.
 */
#include "game/battle/hud/battle_counters.h"

#include "game/battle/modes/game_controller.h"

COMPONENT(BattleCounters)

namespace {
constexpr float countUpFraction = 0.2f;   // of the gold not yet shown, per frame
}

void BattleCounters::Start() {
    // The bar shrinks from 1 to 0, so if coolTime were 20 of 50 s, the mark would stand at 0.6 of
    // its width.
    float markFraction = 1 - GameController::coolTime / GameController::Instance()->maxTimePerWave;
    mark->SetLocalPosition({timeLeft->LocalRect().min.x + markFraction * timeLeft->Size().x, mark->LocalPosition().y});
}

void BattleCounters::Update() {
    GameController* battle = GameController::Instance();
    if (!battle) return;
    ShowGold(battle->collectedGold);
    ShowWave();
}

void BattleCounters::ShowGold(int collected) {
    if (collected == shownGold) return;
    int missing = collected - shownGold;
    // Rounding up lets the count finish: 12 missing adds 3, 1 missing adds 1. A decrease is shown
    // at once.
    shownGold += missing > 0 ? static_cast<int>(std::ceil(static_cast<float>(missing) * countUpFraction)) : missing;
    gold->text = std::to_string(shownGold);
}

void BattleCounters::ShowWave() {
    const GameController& battle = *GameController::Instance();
    int number = battle.WaveNumber(), count = battle.WaveCount();
    wave->text = std::to_string(number) + (count ? "/" + std::to_string(count) : "");

    bool isTimed = battle.TimingOf(battle.CurrentGameWave()).showsSeconds;
    float left = isTimed ? std::max(1 - battle.waveTimer / battle.maxTimePerWave, 0.0f) : 1;
    bool isLate = isTimed && battle.waveTimer > GameController::coolTime;
    timeLeft->fillAmount = isLate ? 0 : left;
    lateTimeLeft->fillAmount = isLate ? left : 0;
    mark->SetActive(isTimed);
}
