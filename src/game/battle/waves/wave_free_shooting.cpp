#include "game/battle/waves/wave_free_shooting.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/data/static.h"

COMPONENT(WaveFreeShooting)

namespace {

constexpr float behaviourModifier = 2;   // twice as many shooters, twice as often as in a formation
constexpr float edgeMargin = 1.5f;       // units from each side in which enemies don't shoot

}   // namespace

void WaveFreeShooting::Started() {
    maxX = Static::MaxX() - edgeMargin;
    minX = Static::MinX() + edgeMargin;
}

void WaveFreeShooting::SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                                    BehaviorScript) {
    bulletLimit = RoundByChance(diffScaling.maxBulletNumber * difficult.bulletMaxNumber * behaviourModifier);
    coolDown = 0;
    defaultCoolDown = diffScaling.bulletCoolDown / difficult.bulletCoolDown / behaviourModifier;
}

void WaveFreeShooting::Action() {
    int count = Random::rules.Whole(1, bulletLimit + 1) - ShotsInTheAir();
    Enemies enemies = Free(BehaviorType::Shoot, [this](const BaseEnemy& enemy) {
        float x = enemy.GetNode()->Position().x;
        return enemy.inScreen && x > minX && x < maxX;
    });
    Random::rules.Shuffle(enemies);
    KeepFirst(enemies, count);
    coolDown = defaultCoolDown;
    Start(ShootOneByOne(enemies));
}

Routine WaveFreeShooting::ShootOneByOne(Enemies enemies) {
    for (BaseEnemy* enemy : enemies) {
        if (IsReady(enemy) && enemy->inScreen) Give(*enemy, BehaviorType::Shoot, {.action = ActionType::ShootFree});
        co_await ShotPause();
    }
}
