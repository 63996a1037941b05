#include "game/battle/effects/play_effect.h"
#include "game/battle/effects/warning_line.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/setpiece/set_piece_behavior.h"
#include "game/core/ui_localization.h"
#include "game/data/static.h"
#include "platform/base/random.h"

namespace {

constexpr float repositionSpeed = 10;     // units/s
constexpr float repositionPause = 0.5f;   // s
constexpr float aimSpeed = 360;           // degrees/s
constexpr int mainGunVolleys = 2;
constexpr float mainGunDelay = 0.08f;   // s

constexpr float turretStep = 14.4f;      // degrees clockwise per shot
constexpr float turretCoolDown = 2.5f;   // s
constexpr int missileCount = 5;
constexpr float missileDelay = 0.2f, missileCoolDown = 4;   // s

constexpr float diveCoolDown = 6;   // s
constexpr int divePasses = 4;
constexpr float diveAimSpeed = 180;                                  // degrees/s
constexpr float diveWarningTime = 0.5f;                              // s
constexpr float diveWarningWidth = 1.3f;                             // units
constexpr float entryMargin = 2, cornerMargin = 4, exitMargin = 5;   // units beyond the screen's edge

constexpr int pickupCount = 5;
constexpr float pickupInterval = 0.2f;   // s
constexpr float pickupSpeed = 5;         // units/s

// What the boss collects before its second and its third phase.
struct Pickup {
    const char *prefab, *text, *sound;
};
constexpr Pickup pickups[] = {{"DarkValiantItemMissile", "txt_missile", "missile"},
                              {"DarkValiantItemOverload", "txt_overload", "overload"}};

// The screen's half size plus a margin.
Vec2 Extent(float margin) { return {Static::MaxX() + margin, Static::MaxY() + margin}; }

// A point off the screen on the left (-1) or right (1): beside it, or else above or below that half.
Vec2 RandomDiveEntry(float side) {
    const Vec2 near = Extent(entryMargin), far = Extent(cornerMargin);
    const float y = Random::gameplay.Float(-far.y, far.y);
    return {side * (std::abs(y) < near.y ? near.x : Random::gameplay.Float(0, far.x)), y};
}

}   // namespace

class BossDarkValiant : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossDarkValiant)

// For a dark copy of the Tempest.
class BossDarkTempest : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossDarkTempest)   // dormant

class DarkValiantBullet : public CreepBullet {
    PROPERTIES(CreepBullet)
};
COMPONENT(DarkValiantBullet)

// Vora Rudizaz, the dark copy of the Valiant. It fights with a ship's weapons and collects one more after each phase:
// main guns and a turret, then missiles, then dives across the screen.
class DarkValiantBehavior : public SetPieceBehavior {
public:
    void SpawnBoss() override;
    void PhaseEnd() override;

    void Validate(Reader& reader) const override;

private:
    struct TurretBurst {
        int shots;
        float interval, delay = 0;   // s
    };

    void StartMoving() override { baseEnemy->Bob(true, false); }
    Coroutine Phase1Action() override { return Fight(); }
    Coroutine Phase2Action() override { return Fight(); }
    Coroutine Phase3Action() override { return Fight(); }
    Coroutine Fight();
    Coroutine Stunned() override;
    void SendPickup(Pickup pickup, Vec2 offset, float seconds);
    Coroutine DeadAnimation() override;

    Coroutine ChangePosition();
    Coroutine Attack1();   // a burst from the main guns
    Coroutine Attack2();   // the turret
    Coroutine Attack3();   // missiles
    Coroutine Attack4();   // dives
    Coroutine ShootTurret(TurretBurst burst);
    Coroutine ShootMissile();
    Coroutine Dive();
    Coroutine DivePass(Vec2 direction, TurretBurst burst);
    void Teleport(Vec2 position);
    void BackToPosition(float speed);

    Tween AimNose(Vec2 direction, float degreesPerSecond);
    static void FireFrom(const Node& muzzle, std::string_view bulletName, float speed);
    Until NotDiving() const {
        return {[this] { return !life.diving; }};
    }

    // The attack loops run side by side, and wait for each other by these flags.
    struct Weapons {
        bool mainGunShooting = false, turretShooting = false, missileShooting = false, changingPosition = false;
    } busy;
    struct LifeState {
        bool diving = false;   // until it is back at lastPosition, even if the phase ends
        Vec2 lastPosition;
        size_t positionIndex = 0;
    } life;

    Waypoints waypoints;
    std::vector<Node*> mainGunShootPoints, missileSpawnPoints;   // like all muzzles, they fire along their up vector
    Node *turretPredestal = nullptr, *turretShootPoint = nullptr;
    WarningLine* warningLine = nullptr;
    Node* shadow = nullptr;                                       // its trail
    float mainGunSpeed = 8, turretGunSpeed = 8, diveSpeed = 14;   // units/s
    PROPERTIES(SetPieceBehavior, waypoints, mainGunShootPoints, missileSpawnPoints, turretPredestal, turretShootPoint,
               warningLine, shadow, mainGunSpeed, turretGunSpeed, diveSpeed)
};
COMPONENT(DarkValiantBehavior)

void DarkValiantBehavior::Validate(Reader& reader) const {
    SetPieceBehavior::Validate(reader);
    waypoints.Validate(reader);
    if (missileSpawnPoints.size() != 2) reader.Error("needs two missile spawn points");
}

void DarkValiantBehavior::SpawnBoss() {
    SetPieceBehavior::SpawnBoss();
    busy = {};
    life = {};
}

// Phases

Coroutine DarkValiantBehavior::Fight() {
    if (currentPhaseIndex > 0) co_await Stunned();
    StartPhase();
    StartCoroutine(ChangePosition());
    co_await Seconds{1};
    StartCoroutine(Attack2());
    if (currentPhaseIndex >= 1) StartCoroutine(Attack3());
    if (currentPhaseIndex >= 2) StartCoroutine(Attack4());
}

Coroutine DarkValiantBehavior::Stunned() {
    co_await NotDiving();
    const int index = currentPhaseIndex - 1;
    BeginStun(index);
    TweenLocalRotation(GetNode(), 0, 0.2f);
    co_await Seconds{StunLength(0) - 1};
    const float distance = 2 * Static::MaxY(), flightTime = distance / pickupSpeed;
    for (int sent = 0; sent < pickupCount; ++sent) {
        SendPickup(pickups[index], Vec2{0, distance}.Rotated(360.0f * sent / pickupCount), flightTime);
        co_await Seconds{pickupInterval};
    }
    co_await Seconds{flightTime - pickupInterval};
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
}

// The pickup's own tween returns it to the pool, since the boss may be gone by then.
void DarkValiantBehavior::SendPickup(Pickup pickup, Vec2 offset, float seconds) {
    Node* node = Pooling::Instance().SpawnObject(pickup.prefab, Position() + offset, true, "Others/");
    auto collect = [node, pickup] {
        UIInGame::Instance()->ShowGetItemText(UILocalization::GetLocalizedValue(pickup.text), node->WorldPosition());
        UIInGame::Instance()->SetTextStyleItemText(pickup.text);
        InGameSound::Instance()->GetItemSound(pickup.sound);
        PlayEffect("PowerUpFlash", node->WorldPosition());
        Pooling::Instance().ReturnObject(node);
    };
    TweenWorldPosition(node, Position(), seconds, {.onComplete = collect});
}

void DarkValiantBehavior::PhaseEnd() {
    SetPieceBehavior::PhaseEnd();
    bossMovement->StopMovement();
    if (life.diving) BackToPosition(10);
    else baseEnemy->Bob(false, false);
    busy = {};
}

Coroutine DarkValiantBehavior::DeadAnimation() {
    co_await NotDiving();
    co_await SetPieceBehavior::DeadAnimation();
}

// Main guns

Coroutine DarkValiantBehavior::ChangePosition() {
    Random& random = Random::gameplay;
    for (;;) {
        co_await NotDiving();
        const int count = static_cast<int>(waypoints.Count());
        life.positionIndex = (life.positionIndex + static_cast<size_t>(random.Int(1, count))) % waypoints.Count();
        Vec2 target = Position().x > 0 ? waypoints.Left(life.positionIndex) : waypoints.Right(life.positionIndex);
        target.x += static_cast<float>(random.Int(-8, 8)) / 10;
        target.y += static_cast<float>(random.Int(-8, 8)) / 10;
        busy.changingPosition = true;
        co_await TweenWorldPosition(GetNode(), target, TweenDuration::FromSpeed(repositionSpeed));
        busy.changingPosition = false;
        co_await Attack1();
        co_await Seconds{repositionPause};
    }
}

Coroutine DarkValiantBehavior::Attack1() {
    busy.mainGunShooting = true;
    co_await AimNose(DirectionToShip(Position()), aimSpeed);
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
    InGameSound::Instance()->MiniBossShootMedium();
    for (int volley = 0; volley < mainGunVolleys; ++volley) {
        for (const Node* muzzle : mainGunShootPoints)
            FireFrom(*muzzle, "BossBullet/DarkValiantMainBullet", mainGunSpeed);
        co_await Seconds{mainGunDelay};
    }
    busy.mainGunShooting = false;
}

Tween DarkValiantBehavior::AimNose(Vec2 direction, float degreesPerSecond) {
    return TweenLocalRotation(GetNode(), Facing(direction), TweenDuration::FromSpeed(degreesPerSecond));
}

void DarkValiantBehavior::FireFrom(const Node& muzzle, std::string_view bulletName, float speed) {
    FireBullet(bulletName, muzzle.WorldPosition(), muzzle.Up(), speed);
}

// Turret and missiles, which take turns

Coroutine DarkValiantBehavior::Attack2() {
    for (;;) {
        co_await Until{[this] { return !life.diving && !busy.missileShooting; }};
        co_await ShootTurret({.shots = 72, .interval = 0.025f});
        co_await Seconds{turretCoolDown};
    }
}

Coroutine DarkValiantBehavior::ShootTurret(TurretBurst burst) {
    busy.turretShooting = true;
    LoopingSound sound(&InGameSound::BossBulletSmall);
    float due = burst.delay;   // s until the next shot; the interval isn't a whole number of frames
    for (int shot = 0; shot < burst.shots; ++shot, due += burst.interval) {
        for (; due > 0; due -= Time::Delta()) co_await NextFrame{};
        turretPredestal->SetLocalRotation(-turretStep * static_cast<float>(shot));
        FireFrom(*turretShootPoint, "BossBullet/DarkValiantTurretBullet", turretGunSpeed);
    }
    co_await Seconds{burst.interval};
    busy.turretShooting = false;
}

Coroutine DarkValiantBehavior::Attack3() {
    for (;;) {
        co_await Until{[this] { return !life.diving && !busy.turretShooting; }};
        co_await ShootMissile();
        co_await Seconds{missileCoolDown};
    }
}

Coroutine DarkValiantBehavior::ShootMissile() {
    busy.missileShooting = true;
    for (size_t fired = 0; fired < missileCount && !life.diving; ++fired) {
        const Node& port = *missileSpawnPoints[fired % missileSpawnPoints.size()];
        SpawnBossBullet<HeatSeekingMissile>("DarkValiantMissle", port.WorldPosition())->ShootAtShip(port.Up());
        InGameSound::Instance()->RocketLaunch();
        co_await Seconds{missileDelay};
    }
    busy.missileShooting = false;
}

// Dives

Coroutine DarkValiantBehavior::Attack4() {
    for (;;) {
        co_await Seconds{diveCoolDown};
        co_await Until{[this] { return !busy.mainGunShooting && !busy.changingPosition; }};
        life.diving = true;
        life.lastPosition = Position();
        baseEnemy->Bob(false, true);
        co_await Dive();
        Teleport({0, Extent(entryMargin).y});
        BackToPosition(6);
        co_await Seconds{Static::DurationFromSpeed(Position(), life.lastPosition, 5)};
        baseEnemy->Bob(true, true);
    }
}

Coroutine DarkValiantBehavior::Dive() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .looping = true});
    const Vec2 direction = DirectionToShip(Position());
    co_await AimNose(direction, diveAimSpeed);
    co_await DivePass(direction, {.shots = 25, .interval = 0.05f});
    for (int pass = 1; pass < divePasses; ++pass) {
        Teleport(RandomDiveEntry(Position().x > 0 ? 1 : -1));
        co_await DivePass(DirectionToShip(Position()), {.shots = 5, .interval = 0.05f, .delay = 0.2f});
    }
    baseEnemy->ExitActionLoop();
}

Coroutine DarkValiantBehavior::DivePass(Vec2 direction, TurretBurst burst) {
    const Rect bounds{-Extent(exitMargin), Extent(exitMargin)};
    GetNode()->SetWorldRotation(Facing(direction));
    InGameSound::Instance()->MiniBossTargetBomb();
    warningLine->Warn(Position(), Position() + direction * 3 * Static::MaxY(), diveWarningWidth, diveWarningTime);
    co_await Seconds{diveWarningTime};
    InGameSound::Instance()->MiniBossDive();
    if (!busy.turretShooting) StartCoroutine(ShootTurret(burst));
    while (bounds.Contains(Position())) {
        GetNode()->SetWorldPosition(Position() + direction * diveSpeed * Time::Delta());
        co_await NextFrame{};
    }
}

// Without leaving a trail.
void DarkValiantBehavior::Teleport(Vec2 position) {
    shadow->SetActive(false);
    GetNode()->SetWorldPosition(position);
    shadow->SetActive(true);
}

void DarkValiantBehavior::BackToPosition(float speed) {
    TweenLocalRotation(GetNode(), 0, 0.1f);
    TweenWorldPosition(GetNode(), life.lastPosition, TweenDuration::FromSpeed(speed),
                       {.onComplete = [this] { life.diving = false; }});
}
