#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/scaled/vision_blade.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float bladeGlowTime = 0.5f;                       // s
constexpr float ballChargeTime = 0.8f, ballReadyTime = 1;   // s
constexpr float warningOverlap = 0.45f;                     // s that a warning lasts into the drop
constexpr float warningWidth = 0.9f;                        // units

}   // namespace

class Vision : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(Vision)

// Flies straight on after a hit.
class VisionElectricBall : public Bullet {
public:
    void HitEnemy(BaseEnemy*) override {}
    PROPERTIES(Bullet)
};
COMPONENT(VisionElectricBall)

// The sword knight: two guns that track the ship, a sword that falls through the screen three times, and a ball of
// lightning that drops straight down.
class VisionBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;

    void OnCreate() override;
    void LateUpdate() override;

private:
    struct SideGun {
        Node* turret = nullptr;
        Gun* gun = nullptr;
        Particles* flash = nullptr;
        RECORD(turret, gun, flash)
    };

    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;

    Coroutine Attack1(float coolDown);   // the side guns
    Coroutine Attack2(float coolDown);   // the sword
    Coroutine Attack3(float coolDown);   // the ball
    void DropBlade() { visionBlade->Throw(bladeSpeed); }
    void BladeComeBack();
    void CancelAllAttack3();
    static void WarnBelow(WarningLine* line, float seconds);

    std::vector<SideGun> sideGuns;
    VisionBlade* visionBlade = nullptr;
    Node* electricSpawnPoint = nullptr;
    Node *ballCharge = nullptr, *ballReady = nullptr;   // the arcs and a growing glow; a flash
    WarningLine *bladeWarning = nullptr, *ballWarning = nullptr;

    float bladeSpeed = 12, electricBallSpeed = 10;   // units/s
    float attack3CoolDown = 3;                       // s
    bool attack1InAction = false;
    METHODS(DropBlade)
    REQUIRED_EVENTS(DropBlade)
    PROPERTIES(MobBehavior, sideGuns, visionBlade, electricSpawnPoint, ballCharge, ballReady, bladeWarning, ballWarning,
               electricBallSpeed)
};
COMPONENT(VisionBehavior)

void VisionBehavior::OnCreate() {
    MobBehavior::OnCreate();
    visionBlade->onCatch = [this] { BladeComeBack(); };
}

void VisionBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    attack1InAction = false;
    PlayEntryLoop();
}

void VisionBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Vision", difficultScaling, difficulty);
    for (const SideGun& side : sideGuns) scaling.Read("attack1_bulletnum", side.gun->bulletCount);
    scaling.Read("blade_speed", bladeSpeed);
    scaling.Read("attack3_cooldown", attack3CoolDown);
}

Coroutine VisionBehavior::Phase1Action() {
    co_await FinishEntry();
    StartPhase();
    StartCoroutine(Attack1(0.75f));
    co_await Seconds{1.5f};
    StartCoroutine(Attack2(3));
}

Coroutine VisionBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    StartCoroutine(Attack1(0.75f));
    StartCoroutine(Attack3(attack3CoolDown));
}

Coroutine VisionBehavior::Phase3Action() {
    co_await Stunned();
    StartPhase();
    StartCoroutine(Attack1(1));
    co_await Seconds{1.5f};
    StartCoroutine(Attack2(4));
    StartCoroutine(Attack3(attack3CoolDown));
}

// The guns follow the ship, and the warning lines the swinging boss.
void VisionBehavior::LateUpdate() {
    if (!attack1InAction) return;
    for (const SideGun& side : sideGuns) Static::LookAtDirection2DPlus90(*side.turret, GameController::ShipPosition());
    for (WarningLine* line : {bladeWarning, ballWarning}) {
        for (Vec2& point : line->points) point.x = line->GetNode()->WorldPosition().x;
    }
}

Coroutine VisionBehavior::Attack1(float coolDown) {
    attack1InAction = true;
    for (;;) {
        for (const SideGun& side : sideGuns) {
            side.flash->Play();
            side.gun->Fire();
        }
        InGameSound::Instance()->MiniBossShootSmall();
        co_await Until{[this] { return std::ranges::none_of(sideGuns, GunIsShooting, &SideGun::gun); }};
        co_await Seconds{coolDown};
    }
}

// The throw's clip calls DropBlade as it ends.
Coroutine VisionBehavior::Attack2(float coolDown) {
    co_await Seconds{1};
    for (;;) {
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2, .hasFinishAnimation = true});
        animator->Set("Flying", true);
        visionBlade->BladePrepairtoThrow(bladeGlowTime);
        WarnBelow(bladeWarning, animator->Length("Action2"));
        co_await Until{[this] { return visionBlade->IsReady(); }};
        co_await Seconds{coolDown};
    }
}

void VisionBehavior::BladeComeBack() {
    if (dead) return;
    animator->Set("Flying", false);
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 3});
}

Coroutine VisionBehavior::Attack3(float coolDown) {
    for (;;) {
        ballCharge->SetActive(true);
        InGameSound::Instance()->MiniBossCharge();
        co_await Seconds{ballChargeTime};
        ballReady->SetActive(true);
        WarnBelow(ballWarning, ballReadyTime);
        co_await Seconds{ballReadyTime};
        CancelAllAttack3();
        Pooling::Instance()
            .SpawnObject("VisionElectricBullet", electricSpawnPoint->WorldPosition(), true, "Bullets/BossBullet/")
            ->Get<VisionElectricBall>()
            ->Setup({0, -1}, electricBallSpeed, enemyShotDamage);
        InGameSound::Instance()->BossBulletMedium();
        co_await Seconds{coolDown};
    }
}

void VisionBehavior::CancelAllAttack3() {
    ballCharge->SetActive(false);
    ballReady->SetActive(false);
}

void VisionBehavior::WarnBelow(WarningLine* line, float seconds) {
    const Vec2 from = line->GetNode()->WorldPosition();
    line->Warn(from, {from.x, Static::BottomEdge()}, warningWidth, seconds + warningOverlap);
}

void VisionBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    attack1InAction = false;
    visionBlade->TurnBack();
    CancelAllAttack3();
}
