/*
 * Lets a swinging boss alternate between attacks that it hands to RepeatInTurn. Phase1 registers
 * the twin guns and the rocket volley, and Phase2 adds the missile volley without stopping the
 * others. A volley works in two halves: FireVolley sets the counter, starts a clip and waits,
 * while the clip's events call the shoot methods, which go through Launch and count shotsLeft
 * down. ChooseImpact spreads the rockets by comparing a new point with the impacts recorded for
 * the same volley.
 */
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/curve_missile.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"
#include "platform/graphics/camera.h"

namespace {

constexpr int rocketsPerVolley = 4, missilesPerVolley = 6;
constexpr float missileCoolDown = 10;                    // s
constexpr int rocketPriority = 1, missilePriority = 2;   // over the twin guns
constexpr float impactSpacing = 3, edgeMargin = 1;       // units
constexpr int impactTries = 100;

// A point near the ship and, if one can be found, away from the volley's other impacts.
Vec2 ChooseImpact(const std::vector<Vec2>& taken) {
    const Vec2 ship = GameController::ShipPosition();
    const Rect bounds = Camera::PlayArea().Expanded(-edgeMargin);
    Vec2 point;
    // With nothing taken, the first try succeeds. With an impact at (2, 0) from the ship, (0, 2)
    // is 2.8 units away from it and is rejected, while (-1, 0) is 3 units away and is accepted.
    // When all 100 tries fail, the last point is used although it is close to another.
    for (int attempt = 0; attempt < impactTries; ++attempt) {
        const float distance = static_cast<float>(Random::gameplay.Int(10, 30)) / 10;
        point = ship + FromAngle(static_cast<float>(Random::gameplay.Int(0, 36)) * 10) * distance;
        // The clamp comes before the spacing test, since it can push a point at the edge closer to
        // another impact.
        point = bounds.ClosestPoint(point);
        if (std::ranges::all_of(taken, [point](Vec2 other) { return Distance(point, other) >= impactSpacing; })) break;
    }
    return point;
}

}   // namespace

class Rocketeer : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(Rocketeer)

// Takes turns between twin guns and rockets lobbed around the ship, and adds homing missiles at half health. The attack
// clips launch the rockets and missiles through their events.
class RocketeerBehavior : public SwingingMinibossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        BossScaling scaling("Rocketeer", difficultScaling, difficulty);
        scaling.Read("twingun_cooldown", twinGunCooldown);
        scaling.Read("explosiverocket_cooldown", explosiveRocketCooldown);
        scaling.Read("homingmissile_rotatespeed", homingmissileNormalRotateSpeed);
    }

    void StartNewPhase() override {
        StartPhase();
        StartCoroutine(Phase1());
        StartCoroutine(Phase2());
    }

    void Validate(Reader& reader) const override {
        MinibossBehavior::Validate(reader);
        // The shoot methods index this list with at(), and ShootBothAoe uses 0 and 1.
        if (missileSpawnPoints.size() != 2) reader.Error("needs two missileSpawnPoints");
    }

private:
    Coroutine Phase1() {
        co_await Seconds{1};
        // The tell counts towards the cooldown. A scaled cooldown shorter than the tell would give
        // a negative pause, so one frame is the least.
        RepeatInTurn([this] { return FireTwinGuns(); }, std::max(twinGunCooldown - tellTime, Time::frame));
        co_await Seconds{0.5f};
        RepeatInTurn([this] { return FireVolley(rocketsPerVolley, {.index = 1, .hasFinishAnimation = true}); },
                     explosiveRocketCooldown, rocketPriority);
    }

    Coroutine Phase2() {
        co_await WaitForHalfHealth();
        RepeatInTurn([this] { return FireVolley(missilesPerVolley, {.index = 2, .looping = true}); }, missileCoolDown,
                     missilePriority);
    }

    Coroutine FireTwinGuns() {
        co_await Announce(3);
        InGameSound::Instance()->MiniBossShootMedium();
        gunR->Fire();
        gunL->Fire();
        co_await Until{[this] { return !gunR->isShooting && !gunL->isShooting; }};
    }

    // It stands still until the clip has launched them all.
    Coroutine FireVolley(int shots, AnimationOptions clip) {
        // Counter and list must be reset before the clip starts, as its events change both.
        shotsLeft = shots;
        impacts.clear();
        baseEnemy->Bob(false, false);
        bossMovement->PauseMovement();
        baseEnemy->PlayAnimationState(AnimatorState::Attack, clip);
        // Only the clip's events lower the counter, so a clip without them would hold the boss
        // here. The test is <= because two rockets fired together can take it from 1 to -1.
        co_await Until{[this] { return shotsLeft <= 0; }};
        baseEnemy->ExitAttackLoop();
        bossMovement->PlayMovement();
        baseEnemy->Bob(true, false);
    }

    template <class Missile>
    Missile* Launch(const char* name, const Node& launcher) {
        // Counted before the launch can fail, so that a dead boss or a failed spawn doesn't leave
        // FireVolley waiting.
        --shotsLeft;
        auto* missile = dead ? nullptr : dynamic_cast<Missile*>(Pooling::Instance().SpawnBullet(name));
        if (!missile) return nullptr;
        missile->GetNode()->SetWorldPosition(launcher.WorldPosition());
        GameController::Instance()->AddEnemyBullet(missile);
        InGameSound::Instance()->RocketLaunch();
        return missile;
    }

    void ShootAoeRocket(int index) {
        const Node& launcher = *missileSpawnPoints.at(static_cast<size_t>(index));
        impacts.push_back(ChooseImpact(impacts));
        if (auto* rocket = Launch<CurveMissile>("RocketeerMissile", launcher))
            rocket->Launch(launcher.Up(), launcher.WorldPosition(), impacts.back());
    }

    void ShootBothAoe() {
        ShootAoeRocket(0);
        ShootAoeRocket(1);
    }

    // Ends the volley from the clip even if shots are left over.
    void Attack2Finish() { shotsLeft = 0; }

    void ShootHomingMissile(int index) {
        const Node& launcher = *missileSpawnPoints.at(static_cast<size_t>(index));
        auto* missile = Launch<RocketeerHomingMissile>("RocketeerHomingMissle", launcher);
        if (!missile) return;
        missile->SetNormalRotateSpeed(homingmissileNormalRotateSpeed);
        missile->ShootAtShip(launcher.Up());
    }

    int shotsLeft = 0;           // in the current volley
    std::vector<Vec2> impacts;   // of the current volley

    Gun *gunL = nullptr, *gunR = nullptr;
    std::vector<Node*> missileSpawnPoints;                       // they launch along their up vector
    float twinGunCooldown = 0.5f, explosiveRocketCooldown = 4;   // s
    float homingmissileNormalRotateSpeed = 100;                  // degrees/s
    // Entry points for the clips' events; among them only ShootAoeRocket is also called from code
    // here.
    METHODS(ShootAoeRocket, ShootBothAoe, Attack2Finish, ShootHomingMissile)
    REQUIRED_EVENTS(ShootAoeRocket, ShootHomingMissile)
    PROPERTIES(SwingingMinibossBehavior, gunL, gunR, missileSpawnPoints)
};
COMPONENT(RocketeerBehavior)
