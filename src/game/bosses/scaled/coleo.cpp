#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/framework/muzzle.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/graphics/camera.h"

namespace {

constexpr float hopSpeed = 10;    // units/s
constexpr float hopPause = 3;     // s
constexpr float turnRate = 360;   // degrees/s
constexpr int volleys = 4;
constexpr float volleyInterval = 0.5f;    // s
constexpr float missileInterval = 0.2f;   // s
constexpr float missileSpeed = 3;         // units/s
constexpr float laserStep = 1;            // s: it charges, turns, warns, burns and turns back for this long each

// Only the bullet speed has an effect.
struct ColeoStats {
    float atk1_bulletspeed = 0;   // units/s
    float atk2_bulletamount = 0, atk3_speedbullet = 0, atk3_rotatespeed = 0, attack3_cooldown = 0;

    void Read(const DifficultScaling& difficultScaling, float difficulty) {
        BossScaling scaling("Coleo", difficultScaling, difficulty);
        scaling.Read("attack1_bulletspeed", atk1_bulletspeed);
        scaling.Read("attack2_bulletnumber", atk2_bulletamount);
        scaling.Read("attack3_speedbullet", atk3_speedbullet);
        scaling.Read("attack3_cooldown", attack3_cooldown);
        scaling.Read("attack3_rotatespeed", atk3_rotatespeed);
    }
};

// In hard mode the normal gun flashes along with the one that fires.
void Flash(const Gun* gun, const Gun* normalGun) {
    for (const Gun* flashing : {gun, normalGun}) flashing->GetNode()->GetInChildren<Muzzle>()->Flash();
}

}   // namespace

class BossColeo : public Boss {
    PROPERTIES(Boss)
};

// The beetle boss: hops from side to side and turns its guns on the ship, later launches missiles, and at last opens
// its wing cases for a laser. It isn't stunned between phases.
class BossColeoBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        stats.atk1_bulletspeed = gunLeft->bulletSpeed;   // stays if the entry is missing
        stats.Read(difficultScaling, difficulty);
    }
    void StartBehavior() override;
    void PhaseEnd() override;

    void ShootGunLeft() { ShootMainGun(IsHardMode() ? gunLeftHard : gunLeft, gunLeft); }
    void ShootGunRight() { ShootMainGun(IsHardMode() ? gunRightHard : gunRight, gunRight); }

    void Validate(Reader& reader) const override;
    void OnSpawn() override;

private:
    void StartMoving() override { baseEnemy->Bob(true, false); }
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;

    Coroutine ChangePosition();
    Vec2 NextAnchor();
    Coroutine Attack1();                              // main guns
    Coroutine Attack2(float coolDown, float delay);   // middle gun
    Coroutine Attack3(float coolDown);                // missiles
    Coroutine Attack4(float coolDown);                // laser
    Coroutine ShootMissile(int missileCount);
    Coroutine ILaser();
    void ShootMainGun(Gun* gun, const Gun* normalGun) const;
    Coroutine WaitForMainWeapons() const;

    // The attacks take turns through these.
    struct PhaseState {
        bool changingPosition = false, mainGunShooting = false;
        bool diving = false;   // the laser attack is running
    } busy;
    int positionIndex = 0;   // of the last hop's anchor
    Tween hop;
    ColeoStats stats;

    std::vector<Vec2> randomPointsLeft, randomPointsRight;               // the hops' anchors, in world space
    float defaultScreenRatio = 9.0f / 16;                                // at which the anchors are placed
    Gun *gunLeft = nullptr, *gunRight = nullptr, *middleGun = nullptr;   // each gun has a Muzzle below it
    Gun *gunLeftHard = nullptr, *gunRightHard = nullptr, *middleGunHard = nullptr;
    Animator *animatorLeft = nullptr, *animatorRight = nullptr;   // their recoil clips fire the main guns
    Particles* middleGunCharge = nullptr;
    std::vector<Muzzle*> volleyMissileSpawnPosition;   // missiles leave along their up vectors
    LaserBeam* lazerGun = nullptr;
    Particles* fx_Lazer_charge = nullptr;
    const Clip* startPhase1Hard = nullptr;   // ends the entry animation in hard mode
    PROPERTIES(MobBehavior, randomPointsLeft, randomPointsRight, defaultScreenRatio, gunLeft, gunRight, middleGun,
               gunLeftHard, gunRightHard, middleGunHard, animatorLeft, animatorRight, middleGunCharge,
               volleyMissileSpawnPosition, lazerGun, fx_Lazer_charge, startPhase1Hard)
};

// Passes the events of a main gun's recoil clip to the boss.
class ColeoAnimEvent : public Component {
    void ShootLeft() { bossColeoBehavior->ShootGunLeft(); }
    void ShootRight() { bossColeoBehavior->ShootGunRight(); }

    BossColeoBehavior* bossColeoBehavior = nullptr;
    METHODS(ShootLeft, ShootRight)
    REQUIRED_EVENTS(ShootLeft, ShootRight)
    PROPERTIES(Component, bossColeoBehavior)
};

// A shell with Coleo's stats: it runs no phases and never dies. Damage only lowers its total health.
class BossColeoBehavior1 : public MobBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        stats.Read(difficultScaling, difficulty);
    }
    void StartNewPhase() override {}
    void TakeDamage(float damage) override { baseEnemy->health.TakeDamage(damage); }

private:
    ColeoStats stats;
    PROPERTIES(MobBehavior)
};

// Reserved for a second beetle.
class BossBeetle : public Boss {
    PROPERTIES(Boss)
};
class BossBeetleLaserLine : public Component {
    PROPERTIES(Component)
};

COMPONENT(BossColeo)
COMPONENT(BossColeoBehavior)
COMPONENT(ColeoAnimEvent)
COMPONENT(BossColeoBehavior1)    // dormant
COMPONENT(BossBeetle)            // dormant
COMPONENT(BossBeetleLaserLine)   // dormant

// The fight

void BossColeoBehavior::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    if (randomPointsLeft.size() != 3 || randomPointsRight.size() != 3) reader.Error("needs three anchors on each side");
    if (volleyMissileSpawnPosition.size() != 2) reader.Error("needs two missile launch points");
}

void BossColeoBehavior::OnSpawn() {
    MobBehavior::OnSpawn();
    busy = {};
    GetNode()->SetLocalRotation(0);
}

void BossColeoBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    if (IsHardMode()) animator->OverrideClip("ActionEnd1", startPhase1Hard);
    PlayEntryLoop();
}

void BossColeoBehavior::StartBehavior() {
    baseEnemy->ExitActionLoop();
    ShowHardModeParts(IsHardMode());
    Roar();
    MobBehavior::StartBehavior();
    for (Gun* gun : {gunLeft, gunRight, gunLeftHard, gunRightHard}) gun->target = nullptr;   // the body aims them
}

Coroutine BossColeoBehavior::Phase1Action() {
    StartPhase();
    StartCoroutine(ChangePosition());
    co_await Seconds{1};
    StartCoroutine(Attack2(2.5f, 2));
}

Coroutine BossColeoBehavior::Phase2Action() {
    co_await Phase1Action();
    StartCoroutine(Attack3(3));
}

Coroutine BossColeoBehavior::Phase3Action() {
    co_await Phase2Action();
    StartCoroutine(Attack4(5));
}

void BossColeoBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    hop.Stop();
    for (Animator* gun : {animatorLeft, animatorRight}) gun->Play("Idle");   // drops a shot that is about to be fired
    busy = {};
}

// Hops

Coroutine BossColeoBehavior::ChangePosition() {
    for (;;) {
        co_await WaitForMainWeapons();
        busy.changingPosition = true;
        // The first hop is part of the entry animation's end.
        if (!baseEnemy->GetCurrentAnimation().starts_with("Action"))
            baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
        InGameSound::Instance()->BossClawThrough();
        hop = TweenWorldPosition(GetNode(), NextAnchor(), TweenDuration::FromSpeed(hopSpeed));
        co_await hop;
        busy.changingPosition = false;
        co_await Attack1();
        co_await Seconds{hopPause};
    }
}

Vec2 BossColeoBehavior::NextAnchor() {
    Random& random = Random::gameplay;
    const std::vector<Vec2>& anchors = Position().x <= 0 ? randomPointsRight : randomPointsLeft;
    const auto count = static_cast<int>(anchors.size());
    positionIndex = (positionIndex + random.Int(1, count)) % count;   // any but the last one
    const float spread = Camera::Size().x / Camera::Size().y / defaultScreenRatio;
    const Vec2 jitter{static_cast<float>(random.Int(-8, 8)) / 10, static_cast<float>(random.Int(-8, 8)) / 10};
    return anchors[static_cast<size_t>(positionIndex)] * spread + jitter;
}

// Attacks

Coroutine BossColeoBehavior::WaitForMainWeapons() const {
    co_await Until{[this] { return !busy.mainGunShooting && !busy.diving; }};
}

Coroutine BossColeoBehavior::Attack1() {
    co_await WaitForMainWeapons();
    busy.mainGunShooting = true;
    const float angle = std::abs(AngleToFace(*GetNode(), ToShip()));
    co_await RotateToCoordinate(GetNode(), ToShip(), 0, angle / turnRate);
    for (int volley = 0; volley < volleys; ++volley) {
        animatorRight->Play("Gun_Giat_Phai");
        animatorLeft->Play("Gun_Giat_Trai");
        InGameSound::Instance()->BossBulletMedium();
        co_await Seconds{volleyInterval};
    }
    busy.mainGunShooting = false;
}

void BossColeoBehavior::ShootMainGun(Gun* gun, const Gun* normalGun) const {
    gun->bulletSpeed = stats.atk1_bulletspeed;
    gun->Fire();
    Flash(gun, normalGun);
}

Coroutine BossColeoBehavior::Attack2(float coolDown, float delay) {
    auto isSteady = [this] { return !busy.changingPosition && !busy.mainGunShooting; };
    for (;;) {
        co_await Seconds{delay - middleGunCharge->duration};
        co_await Until{isSteady};
        co_await Charge(middleGunCharge);
        co_await Until{isSteady};
        Gun* gun = IsHardMode() ? middleGunHard : middleGun;
        gun->Fire();
        Flash(gun, middleGun);
        InGameSound::Instance()->BossBulletHell();
        co_await Seconds{coolDown};
    }
}

Coroutine BossColeoBehavior::Attack3(float coolDown) {
    for (;;) {
        co_await WaitForMainWeapons();
        co_await ShootMissile(5);
        co_await Seconds{coolDown};
    }
}

Coroutine BossColeoBehavior::ShootMissile(int missileCount) {
    for (int index = 0; index < missileCount && !busy.diving; ++index) {
        Muzzle* port = volleyMissileSpawnPosition[static_cast<size_t>(index % 2)];
        auto* missile = SpawnBossBullet<DarkValiantMissile>("DarkValiantMissle", port->Flash());
        missile->SetSpeed(missileSpeed);
        missile->ShootAtShip(port->GetNode()->Up());
        InGameSound::Instance()->RocketLaunch();
        co_await Seconds{missileInterval};
    }
}

Coroutine BossColeoBehavior::Attack4(float coolDown) {
    for (;;) {
        co_await WaitForMainWeapons();
        co_await ILaser();
        co_await Seconds{coolDown};
    }
}

Coroutine BossColeoBehavior::ILaser() {
    busy.diving = true;
    baseEnemy->PlayAnimationState(AnimatorState::Attack,
                                  {.index = 1, .looping = true, .hasFinishAnimation = true, .hasStartAnimation = true});
    fx_Lazer_charge->Play();
    InGameSound::Instance()->MiniBossCharge();
    co_await Seconds{laserStep};
    co_await RotateToCoordinate(GetNode(), ToShip(), 0, laserStep);
    FireLaser(lazerGun, laserStep, LaserBeam::untilCancelled, &InGameSound::BossLaser);
    co_await Seconds{2 * laserStep};
    lazerGun->CancelLaser();
    fx_Lazer_charge->Stop();
    baseEnemy->ExitAttackLoop();
    RotateToHour(GetNode(), 6, laserStep);
    busy.diving = false;
}
