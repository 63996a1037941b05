/*
 * Chooses which idle creeps shoot, and when. The frame loop of WaveBehavior calls Action once
 * coolDown has run out, and Action starts a NormalShoot of random size. SetSkillRate must have run
 * before that, since it sets the limit and the pause that the rounds use. Every pattern selects
 * its shooters with IdleCreeps and sets coolDown again, then fires either at once through
 * NoDelayAttack or spread out through ShootOneByOne.
 */
#include "game/battle/waves/wave_attack.h"

#include <cstdio>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/waves/wave_controller.h"
#include "platform/base/random.h"

COMPONENT(WaveAttack)

namespace {

constexpr float rowProbability = 0.6f;   // probability that a group is a row rather than a column
constexpr float columnPause = 1.1f;      // s, from one column to the next

struct Script {
    float speed = 1, amount = 1, coolDown = 1;
    bool massShoot = false;
};

// Multipliers on the difficulty values. ShootOnlyStraight, for example, gives bullets 1.25 times
// the speed, 1.5 times the shooters and half the pause. Fields that are not named stay at 1.
Script ScriptOf(BehaviorScript script) {
    switch (script) {
        case BehaviorScript::MixedDiveFocus: return {.speed = 0.5f};
        case BehaviorScript::MixedShootFocus: return {.speed = 1.25f};
        case BehaviorScript::ShootOnlyStraight: return {1.25f, 1.5f, 0.5f, true};
        case BehaviorScript::ShootOnlyAim: return {1.25f, 1.25f, 0.75f, true};
        case BehaviorScript::MixedBalanceWeak: return {.speed = 0.75f, .amount = 0.5f};
        case BehaviorScript::AimedShotOnlyWeak: return {.speed = 0.5f, .amount = 0.5f};
        default: return {};
    }
}

struct GridCell {
    int row = -1, column = -1;
};

// The id "2.5" gives row 2, column 5. A part that can't be read stays -1, which matches no row or
// column number.
GridCell CellOf(const BaseEnemy& enemy) {
    GridCell cell;
    std::sscanf(enemy.enemySlot.slotId.c_str(), "%d.%d", &cell.row, &cell.column);
    return cell;
}

}   // namespace

void WaveAttack::StopWaveBehavior() {
    WaveBehavior::StopWaveBehavior();
    // The component is reused and setup only ever turns this on, so without the reset a later wave
    // would aim too.
    aimShooting = false;
}

void WaveAttack::SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                              BehaviorScript behaviorScript) {
    Script script = ScriptOf(behaviorScript);
    bulletSpeedMod = script.speed;
    bulletAmountMod = script.amount;
    bulletCoolDownMod = script.coolDown;
    massShoot = script.massShoot;
    bulletLimit = RoundRandomly(diffScaling.maxBulletNumber * difficult.bulletMaxNumber * bulletAmountMod);
    // Makes the next round due at once, also when the difficulty rises in the middle of a wave.
    coolDown = 0;
    // A higher difficulty divides the pause: 3 s at a difficulty value of 1.5 and a script factor
    // of 0.5 gives 1 s.
    defaultCoolDown = diffScaling.bulletCoolDown / difficult.bulletCoolDown * bulletCoolDownMod;
    for (BaseEnemy* enemy : EnemiesWith(BehaviorType::Shoot)) {
        enemy->ReassignMobBevior(difficult, diffScaling, bulletSpeedMod);
    }
}

void WaveAttack::Action() { NormalShoot(Random::gameplay.Int(1, bulletLimit + 1)); }

void WaveAttack::NormalShoot(int count) {
    Enemies enemies = IdleCreeps(BehaviorType::Shoot, &BaseEnemy::inScreen);
    // A count of 5 with 3 bullets in flight leaves 2 shooters. With 5 or more in flight nobody
    // shoots, but the cooldown below still starts.
    KeepFirst(enemies, count - BulletsInFlight());
    Random::gameplay.Shuffle(enemies);
    coolDown = defaultCoolDown;
    StartCoroutine(ShootOneByOne(enemies));
}

void WaveAttack::Shoot(BaseEnemy& enemy) const {
    SendCommand(enemy, BehaviorType::Shoot, {.action = aimShooting ? ActionType::AimShoot : ActionType::Shoot});
}

// Pauses lie between the shots, so an enemy may die or become busy after it was chosen; IsReady
// checks it again just before its turn.
Coroutine WaveAttack::ShootOneByOne(Enemies enemies) {
    for (BaseEnemy* enemy : enemies) {
        if (IsReady(enemy)) Shoot(*enemy);
        co_await ShotPause();
    }
}

void WaveAttack::NoDelayAttack(const Enemies& enemies) {
    for (BaseEnemy* enemy : enemies) {
        if (enemy && enemy->GetNode()->IsActiveInHierarchy()) Shoot(*enemy);
    }
}

void WaveAttack::GroupShoot() {
    const Formation& formation = *WaveController::Instance()->CurrentFormation();
    bool isRow = Random::gameplay.Chance(rowProbability);
    int number = Random::gameplay.Int(0, isRow ? formation.rowCount : formation.columnCount);
    NoDelayAttack(IdleCreeps(BehaviorType::Shoot, [=](const BaseEnemy& enemy) {
        GridCell cell = CellOf(enemy);
        return enemy.inScreen && (isRow ? cell.row : cell.column) == number;
    }));
    coolDown = defaultCoolDown;
}

void WaveAttack::MassShoot(int count) {
    std::map<int, Enemies> columns;
    for (BaseEnemy* enemy : IdleCreeps(BehaviorType::Shoot, &BaseEnemy::inScreen)) {
        columns[CellOf(*enemy).column].emplace_back(enemy);
    }
    std::vector<Enemies> order;
    for (auto& [_, column] : columns) {
        Random::gameplay.Shuffle(column);
        order.push_back(std::move(column));
    }
    Random::gameplay.Shuffle(order);
    Enemies chosen;
    // Every column left in the list has more than `round` enemies, which keeps the index valid.
    // With columns of 3 and 1 and a count of 3, round 0 takes one from each, the short column is
    // dropped, and round 1 takes a second from the long one.
    for (size_t round = 0; !order.empty(); ++round) {
        for (Enemies& column : order) {
            if (static_cast<int>(chosen.size()) < count) chosen.push_back(column[round]);
        }
        std::erase_if(order, [=](const Enemies& column) { return column.size() <= round + 1; });
    }
    coolDown = defaultCoolDown;
    StartCoroutine(ShootOneByOne(chosen));
}

// Left to right, right to left, from the center outwards or from the edges inwards.
Coroutine WaveAttack::SequenceColumnShoot() {
    int last = WaveController::Instance()->CurrentFormation()->columnCount - 1;
    std::vector<std::pair<int, int>> steps;
    // 0 runs left to right and 2 from the edges inwards; 1 and 3 are the same steps reversed. With
    // 5 columns, order 2 gives the pairs 0 and 4, 1 and 3, then 2 with itself.
    int order = Random::gameplay.Int(0, 4);
    for (int column = 0; column <= (order < 2 ? last : last / 2); ++column) {
        steps.emplace_back(column, order < 2 ? column : last - column);
    }
    if (order % 2 == 1) std::ranges::reverse(steps);
    // Covers the whole sweep, so the next round waits until the last column is done: 3 steps add
    // 3.3 s.
    coolDown = defaultCoolDown + columnPause * static_cast<float>(steps.size());
    for (auto [first, second] : steps) {
        NoDelayAttack(IdleCreeps(BehaviorType::Shoot, [=](const BaseEnemy& enemy) {
            int column = CellOf(enemy).column;
            return enemy.inScreen && (column == first || column == second);
        }));
        co_await Seconds{columnPause};
    }
}
