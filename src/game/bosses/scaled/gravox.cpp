/*
 * Runs a three-phase boss whose attack loops work side by side, each with its own cooldown. Phase
 * one joins the small guns with lobbed boxes, phase two the big guns with a bullet storm, and
 * phase three runs the big guns, the boxes and the storm together. For a box the code picks a
 * target, turns the turret and launches; after a lob it also waits until the box is gone before it
 * picks the next target. The end of a phase puts the storm filter and the turrets back, since a
 * loop can be cut off at a wait.
 */
#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/framework/muzzle.h"
#include "game/bosses/scaled/toxic_box_bullet.h"
#include "game/core/in_game_sound.h"
#include "game/data/levels/bezier_curve.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/scene/scene.h"

namespace {

constexpr float roarDelay = 1.2f, introTime = 3;    // s from the start of the fight
constexpr float volleyPause = 0.4f;                 // s
constexpr float aimTime = 0.3f, relaxTime = 0.6f;   // s, of a turret

constexpr float lobSpeed = 9;         // units/s
constexpr float zoneDrift = 1;        // units/s
constexpr float zoneSpacing = 2;      // units; a target this close to a zone is moved...
constexpr float zoneShift = 1.5f;     // ...this far towards the cannon
constexpr float minThrow = 1.2f;      // units; however many zones there are
constexpr float zoneFloor = 1.5f;     // units above the bottom edge
constexpr float zoneCeiling = 2.5f;   // units below the boss

constexpr float boomSpeed = 8;                                                 // units/s
// At 8 units/s this puts the zones about 2.8 units apart.
constexpr float boomInterval = 0.35f;                                          // s between its zones
constexpr float warningWidth = 0.7f, warningLength = 10, warningTime = 0.7f;   // units, units, s

}   // namespace

class Gravox : public Boss {
    PROPERTIES(Boss)
};

// The gas mask boss: fires its guns in pairs, lobs canisters that burst into poison above the ship, and from the second
// phase on charges a storm of bullets. Its attacks don't wait for each other.
class GravoxBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;

    void Validate(Reader& reader) const override;

private:
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Stunned() override;

    Coroutine Attack1(float coolDown, int bulletCount, bool bigGun);   // main guns
    Coroutine Attack2(float coolDown, int bombCount);                  // lobbed boxes
    Coroutine Attack3(float coolDown);                                 // bullet storm
    Coroutine Attack4(float coolDown);                                 // boxes fired straight at the ship
    Vec2 GetToxicZoneTargetPosition(Vec2 cannon) const;
    Coroutine ShootToxicBox(size_t cannon, Vec2 destination);
    Coroutine ShootToxicBoom(size_t cannon);
    Tween AimTurret(size_t cannon, Vec2 target);
    ToxicBoxBullet* LaunchBox(size_t cannon);
    void RelaxTurrets();

    Node* Turret(size_t cannon) const { return phase1Cannons[cannon]->GetNode()->Parent()->Parent(); }
    Vec2 CannonPosition(size_t cannon) const { return phase1Cannons[cannon]->GetNode()->WorldPosition(); }

    std::vector<Gun*> attack1Guns;   // the small pair, then the big pair; each has a Muzzle below it
    Gun* attack3Gun = nullptr;
    Particles* gun3Charge = nullptr;
    Animator* stormFilter = nullptr;      // glows and spins while the body's clip goes on
    std::vector<Muzzle*> phase1Cannons;   // each is the grandchild of its turret, and recoils in Attack2, Attack3...
    WarningLine* warning = nullptr;
    ClipSet phase2Anims;

    float toxicCoolDownP1 = 2, toxicCoolDownP3 = 0.5f;   // s
    float cccCoolDownP2 = 3, cccCoolDownP3 = 6;          // s, of the bullet storm
    PROPERTIES(MobBehavior, attack1Guns, attack3Gun, gun3Charge, stormFilter, phase1Cannons, warning, phase2Anims)
};

COMPONENT(Gravox)
COMPONENT(GravoxBehavior)

// The fight

void GravoxBehavior::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    // Attack1 uses the guns' indices up to 3, and Attack4 needs at least one cannon to draw from.
    if (attack1Guns.size() != 4 || phase1Cannons.empty()) reader.Error("needs four main guns and a cannon");
}

void GravoxBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    PlayEntryLoop(IsHardMode() ? 2 : 1);
}

void GravoxBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Gravox", difficultScaling, difficulty);
    for (Gun* gun : attack1Guns) scaling.Read("attack1_bulletaccel", gun->acceleration);
    scaling.Read("toxic_cooldownp1", toxicCoolDownP1);
    scaling.Read("toxic_cooldownp3", toxicCoolDownP3);
    scaling.Read("ccc_cooldownp2", cccCoolDownP2);
    scaling.Read("ccc_cooldownp3", cccCoolDownP3);
}

Coroutine GravoxBehavior::Phase1Action() {
    co_await FinishEntry({.duration = introTime, .roarDelay = roarDelay});
    StartPhase();
    StartCoroutine(Attack1(1, 1, false));
    // The cooldown is copied as the loop starts, so a later SetBossScaling doesn't change a loop
    // that is already running.
    StartCoroutine(Attack2(toxicCoolDownP1, 1));
}

Coroutine GravoxBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    StartCoroutine(Attack1(2, 2, true));
    StartCoroutine(Attack3(cccCoolDownP2));
}

Coroutine GravoxBehavior::Phase3Action() {
    co_await Stunned();
    StartPhase();
    StartCoroutine(Attack1(3, 2, true));
    // Hard mode replaces the two passes of lobs with single straight shots, and toxicCoolDownP3
    // then has no effect.
    StartCoroutine(IsHardMode() ? Attack4(3.5f) : Attack2(toxicCoolDownP3, 2));
    StartCoroutine(Attack3(cccCoolDownP3));
}

// Called only by phases two and three; the index less one gives each of them its own stun.
Coroutine GravoxBehavior::Stunned() {
    UseClips(phase2Anims);
    return Stun(currentPhaseIndex - 1);
}

void GravoxBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    // The filter has its own animator, so a change of the body's clip doesn't end the storm
    // effect.
    stormFilter->Play("Idle");
    RelaxTurrets();
}

// Guns

Coroutine GravoxBehavior::Attack1(float coolDown, int bulletCount, bool bigGun) {
    // The list's order matters: indices 0 and 1 are the small pair, 2 and 3 the big one.
    Gun *left = attack1Guns[bigGun ? 2 : 0], *right = attack1Guns[bigGun ? 3 : 1];
    for (;;) {
        for (int volley = 0; volley < bulletCount; ++volley) {
            InGameSound::Instance()->BossBulletMedium();
            for (Gun* gun : {left, right}) {
                gun->Fire();
                gun->GetNode()->GetInChildren<Muzzle>()->Flash();
            }
            // The pause after a big volley counts from the end of the shooting, and the left gun
            // stands for both because they are fired together. Small guns skip this wait, so phase
            // one repeats every 0.4 + 1 = 1.4 s.
            if (bigGun) co_await Until{[left] { return !left->isShooting; }};
            co_await Seconds{volleyPause};
        }
        co_await Seconds{coolDown};
    }
}

Coroutine GravoxBehavior::Attack3(float coolDown) {
    for (;;) {
        // Counts from the end of the last storm, so storms start further apart than the cooldown,
        // by the time of the charge and the shooting.
        co_await Seconds{coolDown};
        InGameSound::Instance()->MiniBossCharge();
        stormFilter->Play("Storm");
        co_await Charge(gun3Charge);
        InGameSound::Instance()->BossBulletHell();
        co_await Shoot(attack3Gun);
    }
}

// Toxic boxes

Coroutine GravoxBehavior::Attack2(float coolDown, int bombCount) {
    for (;;) {
        co_await Seconds{coolDown};
        for (int pass = 0; pass < bombCount; ++pass) {
            for (size_t cannon = 0; cannon < phase1Cannons.size(); ++cannon) {
                const Vec2 from = CannonPosition(cannon);
                Vec2 target = GetToxicZoneTargetPosition(from);
                // Each zone within 2 units of the target pulls it towards the cannon, by 1.5 at
                // most and no nearer than 1.2. Starting 5 units away, four such zones would give
                // 3.5, 2, 1.2 and 1.2.
                for (const ToxicZone* zone : Scene::FindAll<ToxicZone>()) {
                    if (Distance(zone->GetNode()->WorldPosition(), target) >= zoneSpacing) continue;
                    // The lower limit of zero matters for a target already closer than minThrow: a
                    // negative step would push it away from the cannon.
                    target = MoveTowards(target, from, std::clamp(Distance(from, target) - minThrow, 0.0f, zoneShift));
                }
                // Waits until the box is gone, so the search for the next target sees the zones
                // that exist by then.
                co_await ShootToxicBox(cannon, target);
            }
        }
        RelaxTurrets();
    }
}

Vec2 GravoxBehavior::GetToxicZoneTargetPosition(Vec2 cannon) const {
    // Int leaves out its end, so this draws 2 to 2.5 in steps of 0.1.
    const Vec2 point = PointAboveShip(cannon, static_cast<float>(Random::gameplay.Int(20, 26)) / 10);
    // The ceiling is applied last, so it wins when the boss hangs so low that the two limits
    // cross; std::clamp is undefined for crossed limits. With the bottom edge at -5 the floor is
    // -3.5, and a boss at 3 gives a ceiling of 0.5.
    return {point.x, std::min(std::max(point.y, Static::MinY() + zoneFloor), Position().y - zoneCeiling)};
}

// Ends when the box has landed.
Coroutine GravoxBehavior::ShootToxicBox(size_t cannon, Vec2 destination) {
    const Vec2 from = CannonPosition(cannon);
    const Vec2 control = LobControlPoint(from, destination);
    // A quadratic Bezier curve sets out towards its control point, so the turret aims there and
    // not at the landing spot.
    co_await AimTurret(cannon, control);
    // Held as a Ref, which turns null once the box is gone; the wait below depends on that.
    const Ref<ToxicBoxBullet> box = LaunchBox(cannon);
    // The cannon's position is read again, because the turn of the turret has moved it. The flight
    // time comes from the straight distance, for example 4.5 / 9 = 0.5 s, so on the longer curve
    // the box averages more than lobSpeed.
    box->Shoot(BezierCurve::GetQuadraticBezierCurve(Distance(from, destination) / lobSpeed, CannonPosition(cannon),
                                                    control, destination),
               zoneDrift);
    co_await Until{[box] { return !box; }};
}

Coroutine GravoxBehavior::Attack4(float coolDown) {
    for (;;) {
        co_await Seconds{coolDown};
        // The end of Int's range is excluded, so the draw stays a valid index.
        co_await ShootToxicBoom(static_cast<size_t>(Random::gameplay.Int(0, static_cast<int>(phase1Cannons.size()))));
    }
}

Coroutine GravoxBehavior::ShootToxicBoom(size_t cannon) {
    // The ship's position is taken once for the warning, the turret and the shot, so the box
    // follows the marked line even if the ship has moved on. The turn takes 0.3 s of the warning's
    // 0.7, which leaves the line in view for 0.4 s after the launch.
    const Vec2 ship = GameController::ShipPosition(), from = Turret(cannon)->WorldPosition();
    const Vec2 direction = (ship - from).Normalized();
    warning->Warn(from, from + direction * warningLength, warningWidth, warningTime);
    co_await AimTurret(cannon, ship);
    LaunchBox(cannon)->ShootAndSpawnToxic(direction, boomSpeed, boomInterval);
    RelaxTurrets();
}

// Returns the tween, so that callers can wait for the turn to end before they launch.
Tween GravoxBehavior::AimTurret(size_t cannon, Vec2 target) {
    return RotateToCoordinate(Turret(cannon), target - Turret(cannon)->WorldPosition(), 0, aimTime);
}

ToxicBoxBullet* GravoxBehavior::LaunchBox(size_t cannon) {
    // Cannon 0 plays attack clip 2 and cannon 1 clip 3, so an added cannon needs the next clip.
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = static_cast<int>(cannon) + 2});
    InGameSound::Instance()->EliteShoot();
    return SpawnBossBullet<ToxicBoxBullet>("GravoxBullet", phase1Cannons[cannon]->Flash());
}

// Only starts the turns and doesn't wait for them, so PhaseEnd, which isn't a coroutine, can call
// it too.
void GravoxBehavior::RelaxTurrets() {
    for (size_t cannon = 0; cannon < phase1Cannons.size(); ++cannon)
        RotateToHour(Turret(cannon), 6, relaxTime, {.ease = Ease::InOutSine});
}
