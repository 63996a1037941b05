/*
 * Applies the difficulty to stalk attacks and launches them. SetSkillRate works out the cooldown
 * that Action later copies into coolDown, and gives the Stalk behaviors their range of
 * accelerations. Action collects the idle creeps once and hands the list to a coroutine, which
 * commands them in turn.
 */
#include "game/battle/waves/wave_stalk.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/enemies/stalk.h"

COMPONENT(WaveStalk)

namespace {

constexpr float slowest = 0.67f, fastest = 1.33f;   // acceleration multipliers
constexpr float stalkInterval = 0.1f;               // s between stalkers

}   // namespace

void WaveStalk::SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                             BehaviorScript) {
    // The mob's value is a divisor, so a larger one means more frequent attacks: 4 s divided by 2
    // gives 2 s.
    defaultCoolDown = diffScaling.stalkCoolDown / difficult.stalkCoolDown;
    float accel = difficult.stalkAccel * diffScaling.stalkAccel;
    for (BaseEnemy* enemy : EnemiesWith(BehaviorType::Stalk)) {
        auto* stalk = dynamic_cast<Stalk*>(enemy->behaviors.at(BehaviorType::Stalk));
        if (stalk) stalk->accels = {accel * slowest, accel * fastest};
    }
}

void WaveStalk::Action() {
    coolDown = defaultCoolDown;
    StartCoroutine(StalkOneByOne(IdleCreeps(BehaviorType::Stalk)));
}

Coroutine WaveStalk::StalkOneByOne(Enemies enemies) {
    for (BaseEnemy* enemy : enemies) {
        // The list dates from the start of the attack. With 10 creeps the last one waits 0.9 s and
        // may have gone by then.
        if (enemy && enemy->GetNode()->IsActiveInHierarchy())
            SendCommand(*enemy, BehaviorType::Stalk, {.action = ActionType::Stalk});
        co_await Seconds{stalkInterval};
    }
}
