/*
 * Runs the round loop shared by the wave behaviours and offers helpers for picking and commanding
 * enemies. StartWaveBehavior starts RunRounds, which counts coolDown down each frame and calls the
 * subclass's Action when it has run out. Action is expected to set coolDown again, otherwise it
 * runs every frame.
 */
#include "game/battle/waves/wave_behavior.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"

void WaveBehavior::StartWaveBehavior() {
    // The exchange keeps a second call from starting a second loop, which would count the cooldown
    // down twice as fast.
    if (!std::exchange(playingWaveBehavior, true)) StartCoroutine(RunRounds());
}

void WaveBehavior::StopWaveBehavior() {
    playingWaveBehavior = false;
    StopCoroutines();
}

Coroutine WaveBehavior::RunRounds() {
    while (playingWaveBehavior) {
        if (coolDown > 0) coolDown -= Time::Delta();
        else if (Time::Scale() > 0) Action();
        co_await NextFrame{};
    }
}

std::vector<BaseEnemy*> WaveBehavior::EnemiesWith(BehaviorType behavior) {
    std::vector<BaseEnemy*> found;
    for (BaseEnemy* enemy : GameController::Instance()->Enemies()) {
        if (enemy->behaviors.contains(behavior)) found.push_back(enemy);
    }
    return found;
}

WaveBehavior::Enemies WaveBehavior::IdleCreeps(BehaviorType behavior,
                                               const std::function<bool(const BaseEnemy&)>& filter) {
    Enemies idle;
    for (BaseEnemy* enemy : EnemiesWith(behavior)) {
        if (enemy->enemyType == EnemyType::Creep && enemy->isFree() && (!filter || filter(*enemy))) {
            idle.emplace_back(enemy);
        }
    }
    return idle;
}

void WaveBehavior::KeepFirst(Enemies& enemies, int count) {
    // The negative count must be raised to 0 before the cast, or it would wrap to a huge size and
    // keep everyone.
    enemies.resize(std::min(enemies.size(), static_cast<size_t>(std::max(count, 0))));
}

bool WaveBehavior::IsReady(const BaseEnemy* enemy) {
    return enemy && enemy->GetNode()->IsActiveInHierarchy() && enemy->isFree();
}

void WaveBehavior::SendCommand(BaseEnemy& enemy, BehaviorType behavior, const EnemyCommand& order) {
    // `at` throws if the enemy lacks the behaviour, so pick enemies by the same type.
    enemy.behaviors.at(behavior)->Action(order);
}

int WaveBehavior::RoundRandomly(float limit) {
    int truncated = static_cast<int>(limit);
    return truncated + Random::gameplay.Chance(limit - static_cast<float>(truncated));
}

int WaveBehavior::BulletsInFlight() { return static_cast<int>(GameController::Instance()->EnemyBullets().size()); }

// From 0.25 to 0.75 s, as the upper bound is exclusive.
Seconds WaveBehavior::ShotPause() { return {static_cast<float>(Random::gameplay.Int(25, 76)) / 100}; }
