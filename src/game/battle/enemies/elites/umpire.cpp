#include "game/battle/enemies/elites/elite.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float startSpeed = 1, maxSpeed = 2;   // units/s
constexpr float acceleration = 2;               // units/s²
constexpr float climbShare = 0.5f;              // of the speed, towards the ship's height
constexpr float fleeShare = 2;                  // of the speed, away from it
constexpr float levelMargin = 0.1f;             // units; this close it holds its height instead of flipping every frame
constexpr float turnMargin = 1.7f;              // units from the side edges
constexpr float fleeTime = 0.75f;               // s
constexpr float stunTime = 0.5f;                // s
constexpr float warningTime = 0.1f;             // s
constexpr float healthShare = 0.05f;            // damage is counted in these fractions of the full health
constexpr float sharesToFlee = 4;
constexpr size_t lightsByStage[] = {0, 3, 5, 7};

}   // namespace

// A horizontal beam that reaches the side edge, whatever it hits.
class LaserBeamUmpire : public LaserBeam {
public:
    void LaserHitObject(const Hit& hit, Vec2 startPoint, Vec2& endPoint) override {
        Vec2 hitPoint = endPoint;
        LaserBeam::LaserHitObject(hit, startPoint, hitPoint);
    }
    void LateUpdate() override {
        laserLength = std::max(Static::MaxX() - GetNode()->WorldPosition().x * GetNode()->Up().x, 0.0f);
        LaserBeam::LateUpdate();
    }
    PROPERTIES(LaserBeam)
};

// Leaves its formation and closes in on the ship's height with a beam to each side. Enough damage drives it back.
class Umpire : public Elite {
public:
    void StartSelfBehavior() override;
    void TakeDamage(float damage) override;

    void OnSpawn() override;
    void OnBecameVisible() override;
    void OnBecameInvisible() override;

private:
    Coroutine Hunt();
    void Roam();
    void Flee();
    float Advance();
    void SetEnableLazer(bool enable);
    void SetDameUmpire(size_t stage);
    float DamageShares() const { return sumDamageLed / (health.maxHealth * healthShare); }

    std::vector<LaserBeam*> lasers;
    std::vector<Node*> lights;   // in the order in which they light up
    Particles* fxMoveUp = nullptr;
    bool isRoaming = false;   // damage counts towards the lights
    float sumDamageLed = 0;
    float speed = 0;   // units/s
    float side = -1;   // of its sweep
    PROPERTIES(Elite, lasers, lights, fxMoveUp)
};

void Umpire::OnSpawn() {
    Elite::OnSpawn();
    isRoaming = false;
    SetDameUmpire(0);
}

// It doesn't bob, so that the beams stay level with its emitters.
void Umpire::OnBecameVisible() {
    BaseEnemy::OnBecameVisible();
    SetEnableLazer(false);
}

void Umpire::OnBecameInvisible() {
    Elite::OnBecameInvisible();
    SetEnableLazer(false);
}

void Umpire::StartSelfBehavior() {
    GetNode()->SetParent(nullptr);
    speed = startSpeed;
    side = -1;
    StartCoroutine(Hunt());
}

Coroutine Umpire::Hunt() {
    for (;;) {
        sumDamageLed = 0;
        isRoaming = true;
        SetEnableLazer(true);
        InGameSound::Instance()->EliteShoot();
        while (DamageShares() < sharesToFlee) {
            Roam();
            co_await NextFrame{};
        }

        isRoaming = false;
        speed = startSpeed;
        SetEnableLazer(false);
        PlayAnimationState(AnimatorState::Stunned);
        fxMoveUp->Play();
        for (float time = 0; time < fleeTime; time += Time::Delta()) {
            Flee();
            co_await NextFrame{};
        }

        SetDameUmpire(0);
        co_await Seconds{stunTime};
        PlayAnimationState(AnimatorState::Idle);
        speed = maxSpeed;
    }
}

// Accelerates, and returns this frame's distance.
float Umpire::Advance() {
    speed = MoveTowards(speed, maxSpeed, acceleration * Time::Delta());
    return speed * Time::Delta();
}

void Umpire::Roam() {
    const GameController& battle = *GameController::Instance();
    const bool isShipDead = battle.playerShip && battle.playerShip->isDead;
    const float distance = Advance();
    Vec2 position = GetNode()->WorldPosition();
    const float above = position.y - (isShipDead ? 0 : battle.ShipTransform()->WorldPosition().y);
    if (std::abs(above) > levelMargin) {
        position.y -= std::copysign(distance * climbShare, above);
        GetNode()->SetLocalScale({1, std::copysign(1.0f, above)});
    }
    position.x += side * distance;
    if (position.x * side > Static::MaxX() - turnMargin) side = -side;
    GetNode()->SetWorldPosition(position);
}

void Umpire::Flee() {
    const Vec2 position = GetNode()->WorldPosition();
    const float above = position.y - GameController::ShipPosition().y;
    GetNode()->SetWorldPosition(position + Vec2{0, std::copysign(Advance() * fleeShare, above)});
}

void Umpire::TakeDamage(float damage) {
    Elite::TakeDamage(damage);
    if (!isRoaming) return;
    sumDamageLed += damage;
    const float shares = DamageShares();
    SetDameUmpire(shares >= sharesToFlee ? 3 : std::min(static_cast<size_t>(shares), size_t{2}));
}

void Umpire::SetDameUmpire(size_t stage) {
    for (size_t index = 0; index < lights.size(); ++index) lights[index]->SetActive(index < lightsByStage[stage]);
}

// The beams burn for most of its life, so they have no looping sound.
void Umpire::SetEnableLazer(bool enable) {
    const LaserBeam::Sound silent = [] {};
    for (LaserBeam* laser : lasers) {
        if (enable) laser->ShootLaser(LaserBeam::untilCancelled, true, warningTime, silent, silent);
        else laser->CancelLaser();
    }
}

COMPONENT(LaserBeamUmpire)
COMPONENT(Umpire)
