#include "game/battle/enemies/elites/gunner_elite.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"

namespace {

constexpr float warningTime = 0.75f;   // s
constexpr float burstTime = 2;         // s, including the warning

}   // namespace

// Turns to the ship every few seconds and fires a beam at where it was.
class Tanker : public GunnerElite {
public:
    void StartSelfBehavior() override { StartCoroutine(TankerActionLaser()); }
    void Die(bool killed) override;

private:
    Coroutine TankerActionLaser();
    Coroutine ShootLaser();

    LaserBeam* laser = nullptr;
    PROPERTIES(GunnerElite, laser)
};

// The interval runs from the start of one burst to the start of the next.
Coroutine Tanker::TankerActionLaser() {
    for (;;) {
        co_await Seconds{3.95f + Random::gameplay.Int(0, 10) * 0.1f};
        co_await Until{[this] { return !shooting; }};
        StartCoroutine(ShootLaser());
    }
}

Coroutine Tanker::ShootLaser() {
    shooting = true;
    co_await FaceShip();
    Bob(false, true);
    ShowCharge(true);
    auto ignite = [this] {
        ShowCharge(false);
        InGameSound::Instance()->EliteLaser(true);
    };
    auto silence = [] {
        if (InGameSound* sound = InGameSound::Instance()) sound->EliteLaser(false);
    };
    laser->ShootLaser(static_cast<float>(damage), LaserBeam::untilCancelled, true, warningTime, ignite, silence);
    co_await Seconds{burstTime};
    laser->CancelLaser();
    TurnBack();
    shooting = false;
}

void Tanker::Die(bool killed) {
    GunnerElite::Die(killed);
    laser->CancelLaser();
}

COMPONENT(Tanker)
