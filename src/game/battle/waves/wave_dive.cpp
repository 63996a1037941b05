/*
 * Picks enemies of the wave and orders them to dive: singly at intervals, as a group along a
 * shared path, or together in a last attack. SetSkillRate has to run first, with diveTypes already
 * filled, because it derives the diver limit, cooldown, speed and type weights that the dive
 * methods read. Single, train and stick dives pass through Dive, which records the enemy in
 * divingEnemies; EnemyEndDive, called on DIVE_END, takes it out again. That list limits new single
 * dives and shows when a group has finished. The last dive bypasses it and calls the enemies' own
 * behaviors directly.
 */
#include "game/battle/waves/wave_dive.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/enemies/dive.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/event_dispatcher.h"
#include "game/data/static.h"

COMPONENT(WaveDive)

namespace {

constexpr float divePause = 0.5f;             // s, from one dive to the next
constexpr float lastDivePause = 0.2f;         // s
constexpr float trainDistance = 0.75f;        // units
constexpr int rareWeight = 5, weight = 100;   // S-shaped and circling dives; all others

// Multipliers for the number of divers and their speed.
std::pair<float, float> ScriptOf(BehaviorScript script) {
    // The second factor also scales acceleration in SetSkillRate. MixedShootFocus, for example,
    // halves the number of divers and gives them 0.75 of the speed; a script not listed leaves
    // both unchanged.
    switch (script) {
        case BehaviorScript::MixedDiveFocus: return {1.5f, 1};
        case BehaviorScript::MixedShootFocus: return {0.5f, 0.75f};
        case BehaviorScript::DiveOnlyStraight: return {1.75f, 1.25f};
        case BehaviorScript::DiveOnlyHoming: return {1.5f, 1};
        case BehaviorScript::MixedBalanceWeak: return {0.5f, 1};
        default: return {1, 1};
    }
}

float RandomSide() { return Random::gameplay.Chance(0.5f) ? 1 : -1; }

// A random offset to either side; the bounds are in hundredths of a unit.
float Jitter(int low, int high) {
    // The side is drawn apart from the size, so the offset never falls below the low bound:
    // Jitter(20, 70) gives 0.2 to 0.7 to the left or right, not a value near 0.
    float side = RandomSide();
    return side * static_cast<float>(Random::gameplay.Int(low, high + 1)) / 100;
}

Vec2 Jitter(Vec2 point, int minX, int maxX, int minY, int maxY) {
    point.x += Jitter(minX, maxX);
    point.y += Jitter(minY, maxY);
    return point;
}

float DistanceTo(Vec2 point, const BaseEnemy* enemy) { return Distance(enemy->GetNode()->WorldPosition(), point); }

}   // namespace

void WaveDive::Start() { RegisterListener(*this, EventID::DIVE_END, &WaveDive::EnemyEndDive); }

void WaveDive::StopWaveBehavior() {
    WaveBehavior::StopWaveBehavior();
    // PickDiveType finds no type in an empty list and falls back to a plain Dive until the list is
    // filled again.
    diveTypes.clear();
    divingEnemies.clear();
    groupDive = groupDiving = false;
}

void WaveDive::EnemyEndDive(BaseEnemy* enemy) {
    // Refs to destroyed enemies are dropped as well, so that a diver that is gone doesn't keep a
    // group dive from ending.
    std::erase_if(divingEnemies, [=](const Ref<BaseEnemy>& diving) { return !diving || diving == enemy; });
    if (!groupDiving || !divingEnemies.empty()) return;
    groupDiving = false;
    // GroupDive already set the cooldown at launch; setting it again here counts the full pause
    // from the last diver's return.
    coolDown = defaultCoolDown;
}

void WaveDive::SetSkillRate(const MobBehaviorDifficult& difficult, const DifficultScaling& diffScaling,
                            BehaviorScript behaviorScript) {
    std::tie(diveAmountMod, diveSpeedMod) = ScriptOf(behaviorScript);
    // With maxDiveNumber 4, diveMaxNumber 1 and a script factor of 1.5, the limit is 6.
    divingLimit = RoundRandomly(diffScaling.maxDiveNumber * difficult.diveMaxNumber * diveAmountMod);
    coolDown = 0;
    // The difficulty value is a divisor, so a higher one means shorter pauses: 6 s at 1.5 becomes
    // 4 s.
    defaultCoolDown = diffScaling.diveCoolDown / difficult.diveCoolDown;
    diveSpeed = diffScaling.initialSpeed * difficult.initialSpeed * diveSpeedMod;
    float acceleration = diffScaling.diveAcceleration * difficult.acceleration * diveSpeedMod;
    for (BaseEnemy* enemy : EnemiesWith(BehaviorType::Dive)) {
        // The leading :: is needed because inside this class the plain name Dive means the method.
        // The cast gives null for a behavior of another class, which keeps its own stats.
        auto* dive = dynamic_cast<::Dive*>(enemy->behaviors.at(BehaviorType::Dive));
        if (dive) dive->SetDiveStat(diveSpeed, diffScaling.turnRate * difficult.diveTurnRate, acceleration);
    }
    diveChoosenRate.clear();
    totalRandomValue = 0;
    for (BehaviorType type : diveTypes) {
        totalRandomValue += type == BehaviorType::SDive || type == BehaviorType::ODive ? rareWeight : weight;
        // Stores the running total, not the type's own weight. Dive, ODive and SDive in this order
        // get 100, 105 and 110.
        diveChoosenRate[type] = totalRandomValue;
    }
}

// One at a time

void WaveDive::SingleDive() {
    Enemies enemies = IdleCreeps(BehaviorType::Dive, &BaseEnemy::atEndPoint);
    // Enemies still diving count against the limit: with a limit of 5 and 2 of them under way, 3
    // more may start.
    KeepFirst(enemies, divingLimit - static_cast<int>(divingEnemies.size()));
    Random::gameplay.Shuffle(enemies);
    coolDown = defaultCoolDown;
    StartCoroutine(DiveOneByOne(enemies));
}

Coroutine WaveDive::DiveOneByOne(Enemies enemies) {
    for (BaseEnemy* enemy : enemies) {
        // Seconds may have passed since the enemy was picked, so its state is checked again. A
        // skipped enemy costs no pause.
        if (!IsReady(enemy)) continue;
        Dive(*enemy, {.dive = PickDiveType()});
        co_await Seconds{divePause};
    }
}

BehaviorType WaveDive::PickDiveType() const {
    int roll = Random::gameplay.Int(0, totalRandomValue);
    for (BehaviorType type : diveTypes) {
        // Takes the first type whose running total exceeds the roll. With totals of 100 and 105, a
        // roll of 99 gives the first type and 100 to 104 the second.
        if (diveChoosenRate.at(type) > roll) return type;
    }
    return BehaviorType::Dive;
}

void WaveDive::Dive(BaseEnemy& enemy, const EnemyCommand& order) {
    divingEnemies.emplace_back(&enemy);
    SendCommand(enemy, BehaviorType::Dive, order);
}

// In groups

void WaveDive::GroupDive() {
    Enemies enemies;
    for (BaseEnemy* enemy : EnemiesWith(BehaviorType::Dive)) {
        if (enemy->atEndPoint && enemy->enemyType == EnemyType::Creep) enemies.emplace_back(enemy);
    }
    Random::gameplay.Shuffle(enemies);
    KeepFirst(enemies, divingLimit);
    if (!enemies.empty()) {
        std::vector<Vec2> path = PathGenerator(enemies.front()->GetNode()->WorldPosition().y);
        float side = RandomSide();
        // One sign for all points mirrors the zigzag as a whole and keeps its shape.
        for (Vec2& point : path) point.x *= side;
        // Set only when someone dives, because the flag is cleared by the last diver's DIVE_END.
        groupDiving = true;
        TrainDive(enemies, path, true);
    }
    groupDive = false;
    coolDown = defaultCoolDown;
}

void WaveDive::TrainDive(const Enemies& enemies, const std::vector<Vec2>& path, bool shootWhileDiving) {
    auto distance = [&](const Ref<BaseEnemy>& enemy) { return DistanceTo(path.front(), enemy); };
    Enemies order = enemies;
    std::ranges::stable_sort(order, std::greater{}, distance);
    float farthest = order.empty() ? 0 : distance(order.front());
    for (size_t index = 0; index < order.size(); ++index) {
        // Makes the enemies pass the first path point trainDistance apart, whatever their starting
        // distance. For distances of 6, 4 and 3 the waits are 0, 2.75 and 4.5 units, so the totals
        // up to that point are 6, 6.75 and 7.5. Dividing by diveSpeed turns units into seconds.
        float wait = static_cast<float>(index) * trainDistance + farthest - distance(order[index]);
        std::vector<Vec2> ownPath = path;
        // Each enemy gets its own copy of the path, starting where it is now, which makes the
        // distance used for its wait part of the flight.
        ownPath.insert(ownPath.begin(), order[index]->GetNode()->WorldPosition());
        Dive(*order[index], {.dive = BehaviorType::TrainDive,
                             .delay = wait / diveSpeed,
                             .path = std::move(ownPath),
                             .shootWhileDiving = shootWhileDiving});
    }
}

void WaveDive::StickDive(const Enemies& enemies, const std::vector<Vec2>& path, bool shootWhileDiving) {
    if (enemies.empty()) return;
    Enemies order = enemies;
    Ref<BaseEnemy> leader = Random::gameplay.Pick(order);
    std::erase_if(order, [&](const Ref<BaseEnemy>& enemy) { return enemy.Get() == leader.Get(); });
    Vec2 center = leader->GetNode()->WorldPosition();
    std::ranges::stable_sort(order, std::greater{},
                             [&](const Ref<BaseEnemy>& enemy) { return DistanceTo(center, enemy); });
    // Measured for the enemy farthest from the leader, which needn't be the farthest from the
    // path. Another one may therefore exceed it, and the delay is cut off at 0 for that case.
    float farthest = DistanceTo(path.front(), order.empty() ? leader : order.front());
    auto dive = [&](BaseEnemy& enemy, const std::vector<Vec2>& ownPath, float ahead) {
        Dive(enemy, {.dive = BehaviorType::StickDive,
                     .delay = std::max(farthest - ahead, 0.0f) / diveSpeed,
                     .path = ownPath,
                     .shootWhileDiving = shootWhileDiving});
    };
    dive(*leader, path, 0);
    for (BaseEnemy* enemy : order) {
        std::vector<Vec2> ownPath = path;
        // Every follower gets its own offsets at each point, at least 0.45 sideways and 0.1 in
        // height, so none flies exactly on the leader's path.
        for (Vec2& point : ownPath) point = Jitter(point, 45, 65, 10, 35);
        dive(*enemy, ownPath, DistanceTo(ownPath.front(), enemy));
    }
}

std::vector<Vec2> WaveDive::PathGenerator(float y) {
    float top = Static::MaxY(), step = static_cast<float>(Random::gameplay.Int(23, 27)) / 10;
    std::vector<Vec2> corners, path;
    // The number of corners is the height above the bottom edge divided by the step, rounded down.
    // With top 5, y 3 and step 2.5, 8 / 2.5 gives 3 corners, at heights 3, 0.5 and -2.
    for (int index = 0; index < static_cast<int>((top + y) / step); ++index) {
        float side = index % 2 == 0 ? 1 : -1;
        corners.push_back({side * 0.75f * Static::MaxX(), y - step * static_cast<float>(index)});
    }
    for (Vec2 corner : corners) path.push_back(Jitter(corner, 20, 70, 40, 80));
    Vec2 turningPoint{0, -(top - 1.5f)};
    turningPoint.x = Jitter(20, 70);
    turningPoint.y -= static_cast<float>(Random::gameplay.Int(3, 12)) / 10;
    path.push_back(turningPoint);
    for (auto corner = corners.rbegin(); corner != corners.rend(); ++corner) {
        // The way back visits the same heights in reverse on the opposite sides, with fresh
        // offsets, so it crosses the way down instead of retracing it.
        path.push_back(Jitter({-corner->x, corner->y}, 20, 70, 40, 80));
    }
    return path;
}

// Final dive

void WaveDive::LastDive() {
    Enemies enemies;
    for (BaseEnemy* enemy : EnemiesWith(BehaviorType::Dive)) {
        // Elites take part here, unlike in a group dive, and enemies needn't be in position.
        if (enemy->enemyType == EnemyType::Creep || enemy->enemyType == EnemyType::Elite) enemies.emplace_back(enemy);
    }
    StartCoroutine(LastDiveOneByOne(enemies));
}

Coroutine WaveDive::LastDiveOneByOne(Enemies enemies) {
    for (BaseEnemy* enemy : enemies) {
        // An enemy may be destroyed or deactivated while the others are launched. Its turn still
        // takes the pause.
        if (enemy && enemy->GetNode()->IsActiveInHierarchy()) enemy->behaviors.at(BehaviorType::Dive)->SpecialAction();
        co_await Seconds{lastDivePause};
    }
}
