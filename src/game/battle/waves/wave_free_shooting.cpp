/*
 * Periodically has a random choice of the idle creeps on screen fire free shots one after another.
 * Start sets the horizontal range and SetSkillRate the shooter limit and cooldown, both of which
 * Action needs before it picks anyone.
 */
#include "game/battle/waves/wave_free_shooting.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/data/static.h"

COMPONENT(WaveFreeShooting)

namespace {

constexpr float behaviourModifier = 2;   // twice as many shooters, twice as often as in a formation
constexpr float edgeMargin = 1.5f;       // units from each side in which enemies don't shoot

}   // namespace

void WaveFreeShooting::Start() {
    maxX = Static::MaxX() - edgeMargin;
    minX = Static::MinX() + edgeMargin;
}

void WaveFreeShooting::SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                                    BehaviorScript) {
    bulletLimit = RoundRandomly(diffScaling.maxBulletNumber * difficult.bulletMaxNumber * behaviourModifier);
    coolDown = 0;
    // Dividing by the modifier shortens the pause: 4 s at difficulty 1 becomes 2 s.
    defaultCoolDown = diffScaling.bulletCoolDown / difficult.bulletCoolDown / behaviourModifier;
}

void WaveFreeShooting::Action() {
    // Bullets still flying reduce the round: a roll of 4 with 1 in flight leaves 3 shooters.
    int count = Random::gameplay.Int(1, bulletLimit + 1) - BulletsInFlight();
    Enemies enemies = IdleCreeps(BehaviorType::Shoot, [this](const BaseEnemy& enemy) {
        float x = enemy.GetNode()->WorldPosition().x;
        return enemy.inScreen && x > minX && x < maxX;
    });
    Random::gameplay.Shuffle(enemies);
    KeepFirst(enemies, count);
    coolDown = defaultCoolDown;
    StartCoroutine(ShootOneByOne(enemies));
}

Coroutine WaveFreeShooting::ShootOneByOne(Enemies enemies) {
    for (BaseEnemy* enemy : enemies) {
        // Enemies keep moving between shots, so the screen test is repeated, though the narrower
        // horizontal range is not.
        if (IsReady(enemy) && enemy->inScreen)
            SendCommand(*enemy, BehaviorType::Shoot, {.action = ActionType::ShootFree});
        co_await ShotPause();
    }
}
