#include "game/battle/effects/camera_shake.h"
#include "game/battle/effects/rail_trail.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/setpiece/miner_asteroid.h"
#include "game/bosses/setpiece/set_piece_behavior.h"
#include "game/data/static.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float introTime = 1.5f;   // s
constexpr float introHeight = 3;    // units above the screen
constexpr float introWait = 3;      // s before the first phase

constexpr float turretCoolDown = 2;   // s

constexpr float railCoolDown = 4;                                        // s
constexpr float railAimTime = 3, railLockTime = 0.5f, railHitTime = 1;   // s
constexpr float railFlightTime = 0.7f;                                   // s
constexpr float railShake = 0.35f;                                       // s

constexpr float asteroidCoolDown = 7, asteroidInterval = 2.5f;   // s
constexpr int asteroidsPerSeries = 4, asteroidsInPool = 9;
constexpr float asteroidHealthFactor = 1000;
constexpr float asteroidBulletSpeed = 5;   // units/s
constexpr Vec2 down{0, -1}, up{0, 1};

}   // namespace

class BossMiner : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossMiner)

// A rail shot, moved by a tween. Like any boss bullet it returns to the pool when it leaves the view.
class MinnerRailGun : public BossBullet {
    PROPERTIES(BossBullet)
};
COMPONENT(MinnerRailGun)

// A rail shot that flies by itself.
class MinnerRailGunBullet : public Bullet {
    PROPERTIES(Bullet)
};
COMPONENT(MinnerRailGunBullet)   // dormant

// The Miner without its attacks.
class BossMinerBehavior1 : public MobBehavior {
    PROPERTIES(MobBehavior)
};
COMPONENT(BossMinerBehavior1)   // dormant

// A mining rig at the top of the screen. It tracks the ship with a twin rail gun and two turrets, and welds passing
// asteroids into more turrets.
class BossMinerBehavior : public SetPieceBehavior {
public:
    void SpawnBoss() override;
    void PhaseEnd() override;

    void OnCreate() override;
    void OnDisable() override;
    void FixedUpdate() override;

private:
    struct RailGun {
        Node* shootPoint = nullptr;   // fires along its down vector
        Beam* laserWarning = nullptr;
        RailTrail* bigRailTrail = nullptr;
        RECORD(shootPoint, laserWarning, bigRailTrail)
    };

    Coroutine IntroMoveToScence();
    void StartMoving() override {}
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Stunned() override;

    Coroutine Attack1();                     // turret volleys
    Coroutine Attack2();                     // the rail guns
    Coroutine Attack4(bool alsoFromBelow);   // asteroids
    void Track(Node& gun) const;
    void ShowAimingLines(bool value);
    void FireRail(const RailGun& rail);
    void ShowAsteroid(const Node& spawnPoint, Vec2 direction);

    bool canRotateGun = false, canRotateGunTurret = false;
    std::vector<Ref<MinerAsteroid>> listAsteroidShow;   // null once one has left play

    float stationDepth = 0.8f;   // units below the top edge at which it stays
    ClipSet hardIntroAnims;
    float speedRotate = 2;   // fraction of the remaining angle per second

    Node* transformTurret = nullptr;   // slides into position during the entry
    std::vector<Node*> listTurret;
    std::vector<Gun*> gunInTurret;

    Node* transformWorkerGun = nullptr;
    std::vector<RailGun> railGuns;
    Particles* effRailGun = nullptr;
    Node* objHitBox = nullptr;   // breaks asteroids

    EnemyName objAsteroid3 = "MinerAsteroid";
    float hpAsteroid = 200;   // thousands
    Node *posAsteroidL = nullptr, *posAsteroidR = nullptr;
    Node* objHanXi = nullptr;   // at the height at which asteroids are welded
    PROPERTIES(SetPieceBehavior, stationDepth, hardIntroAnims, speedRotate, transformTurret, listTurret, gunInTurret,
               transformWorkerGun, railGuns, effRailGun, objHitBox, objAsteroid3, hpAsteroid, posAsteroidL,
               posAsteroidR, objHanXi)
};
COMPONENT(BossMinerBehavior)

void BossMinerBehavior::OnCreate() {
    SetPieceBehavior::OnCreate();
    Pooling::Instance().Prewarm(objAsteroid3, "Enemies/", asteroidsInPool);
}

void BossMinerBehavior::SpawnBoss() {
    SetPieceBehavior::SpawnBoss();
    if (IsHardMode()) UseClips(hardIntroAnims);
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .hasFinishAnimation = true});
    canRotateGun = canRotateGunTurret = false;
    TweenLocalPosition(transformTurret, {}, introTime,
                       {.onComplete = [this] { canRotateGun = canRotateGunTurret = true; }});
    StartCoroutine(IntroMoveToScence());
}

// Coroutines run after tweens, so this overrides the wave's entry path for as long as that lasts.
Coroutine BossMinerBehavior::IntroMoveToScence() {
    const Vec2 start{0, Static::MaxY() + introHeight}, station{0, Static::MaxY() - stationDepth};
    for (float time = 0;; time += Time::Delta()) {
        GetNode()->SetWorldPosition(Lerp(start, station, std::min(time / introTime, 1.0f)));
        if (currentPhase && time >= introTime) break;
        co_await NextFrame{};
    }
}

// Phases

Coroutine BossMinerBehavior::Phase1Action() {
    InGameSound::Instance()->BossRoar();
    co_await Seconds{introWait};
    StartPhase();
    StartCoroutine(Attack1());
    StartCoroutine(Attack2());
}

Coroutine BossMinerBehavior::Phase2Action() {
    co_await Stunned();
    for (Node* turret : listTurret) RotateTo(turret, 0, 0.5f);
    StartPhase();
    co_await Seconds{1};
    StartCoroutine(Attack2());
    StartCoroutine(Attack4(false));
}

Coroutine BossMinerBehavior::Phase3Action() {
    co_await Stunned();
    StartPhase();
    co_await Seconds{1};
    StartCoroutine(Attack1());
    StartCoroutine(Attack2());
    StartCoroutine(Attack4(true));
}

Coroutine BossMinerBehavior::Stunned() {
    BeginStun(0);
    co_await Seconds{1};
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = currentPhaseIndex + 1, .looping = true});
    InGameSound::Instance()->BossRoar();
    co_await Seconds{1};
    EndStun();
}

void BossMinerBehavior::PhaseEnd() {
    SetPieceBehavior::PhaseEnd();
    canRotateGun = canRotateGunTurret = false;
    baseEnemy->Bob(false, false);
    for (const RailGun& rail : railGuns) rail.bigRailTrail->GetNode()->SetActive(false);
    ShowAimingLines(false);
    objHitBox->SetActive(false);
    for (MinerAsteroid* asteroid : std::exchange(listAsteroidShow, {})) {
        if (asteroid) asteroid->DestroyEnemy();
    }
}

void BossMinerBehavior::OnDisable() {
    SetPieceBehavior::OnDisable();
    GameController* battle = GameController::Instance();
    for (MinerAsteroid* asteroid : std::exchange(listAsteroidShow, {})) {
        if (asteroid && battle) battle->RemoveEnemy(asteroid, false, false);
    }
}

// Guns

void BossMinerBehavior::FixedUpdate() {
    if (canRotateGun) Track(*transformWorkerGun);
    if (!canRotateGunTurret) return;
    for (Node* turret : listTurret) Track(*turret);
}

void BossMinerBehavior::Track(Node& gun) const {
    const float angle = AngleToFace(gun, DirectionToShip(gun.WorldPosition()));
    gun.SetLocalRotation(gun.LocalRotation() + angle * speedRotate * Time::step);
}

Coroutine BossMinerBehavior::Attack1() {
    for (;;) {
        for (Gun* gun : gunInTurret) gun->Fire();
        InGameSound::Instance()->BossBulletMedium();
        co_await Seconds{turretCoolDown};
    }
}

Coroutine BossMinerBehavior::Attack2() {
    for (;;) {
        co_await Seconds{railCoolDown};
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
        ShowAimingLines(true);
        {
            LoopingSound charging(&InGameSound::EliteChargeLoop);
            co_await Seconds{railAimTime};
        }
        canRotateGun = false;
        ShowAimingLines(false);
        InGameSound::Instance()->MiniBossTargetBomb();
        co_await Seconds{railLockTime};
        objHitBox->SetActive(true);
        effRailGun->Play();
        InGameSound::Instance()->RedtailShootLaser();
        CameraShake::Instance().Shake(railShake);
        for (const RailGun& rail : railGuns) FireRail(rail);
        co_await Seconds{railHitTime};
        objHitBox->SetActive(false);
        canRotateGun = true;
    }
}

void BossMinerBehavior::ShowAimingLines(bool value) {
    for (const RailGun& rail : railGuns) {
        rail.laserWarning->SetEnds({}, {0, -2 * Static::MaxY()});
        rail.laserWarning->GetNode()->SetActive(value);
    }
}

void BossMinerBehavior::FireRail(const RailGun& rail) {
    const Vec2 from = rail.shootPoint->WorldPosition(), to = from - rail.shootPoint->Up() * 2 * Static::MaxY();
    Node* bullet = SpawnBossBullet("BossRailGunBulletBig", from);
    bullet->SetWorldRotation(Facing(to - from));
    TweenWorldPosition(bullet, to, railFlightTime, {.onComplete = [bullet] { bullet->SetActive(false); }});
    rail.bigRailTrail->GetNode()->SetActive(true);
    StartCoroutine(rail.bigRailTrail->Draw(from, to, railFlightTime));
}

// Asteroids

Coroutine BossMinerBehavior::Attack4(bool alsoFromBelow) {
    for (;;) {
        co_await Seconds{asteroidCoolDown};
        for (int index = 0; index < asteroidsPerSeries; ++index) {
            const Node& spawnPoint = index % 2 == 0 ? *posAsteroidL : *posAsteroidR;
            ShowAsteroid(spawnPoint, down);
            if (alsoFromBelow) ShowAsteroid(spawnPoint, up);
            InGameSound::Instance()->BossAsteroidFallDown();
            co_await Seconds{asteroidInterval};
        }
    }
}

void BossMinerBehavior::ShowAsteroid(const Node& spawnPoint, Vec2 direction) {
    GameController& battle = *GameController::Instance();
    auto* asteroid = Pooling::Instance().SpawnEnemy(objAsteroid3, false)->Get<MinerAsteroid>();
    const Vec2 top = spawnPoint.WorldPosition();
    asteroid->GetNode()->SetWorldPosition(direction == down ? top : Vec2{top.x, Static::MinY() - 1});
    asteroid->SetProp(hpAsteroid * asteroidHealthFactor, asteroidBulletSpeed);
    asteroid->SetUpData(
        {.dirMove = direction, .rebuildLine = objHanXi->WorldPosition().y, .isHard = battle.isHardMode()});
    battle.AddEnemy(asteroid);
    std::erase_if(listAsteroidShow, [](MinerAsteroid* other) { return !other; });
    listAsteroidShow.emplace_back(asteroid);
}
