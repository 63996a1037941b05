#include "game/battle/enemies/hazards/asteroid_shower.h"

#include "game/battle/modes/game_controller.h"
#include "game/data/static.h"
#include "platform/graphics/camera.h"

namespace {

constexpr float launchMargin = 1;              // units beyond the screen
constexpr float minSpeed = 2, maxSpeed = 40;   // units/s, of an accelerating asteroid

}   // namespace

void AsteroidShower::OnEnable() {
    BaseEnemy::OnEnable();
    StartCoroutine(CreateMeteor());
}

Coroutine AsteroidShower::CreateMeteor() {
    co_await NextFrame{};   // the wave is still spawning
    for (int number = 1; number <= numberTurnEndWave + 1; ++number) co_await Volley(number);
    GameController::Instance()->RemoveEnemy(this, false, true);
}

int AsteroidShower::GetNumberMeteor(int index) const {
    int term = fiA1;
    for (int next = fiA2; index > 1; --index) next += std::exchange(term, next);
    return term;
}

Vec2 AsteroidShower::LaunchFrame() { return {Static::MaxX() + launchMargin, Static::MaxY() + launchMargin}; }

Vec2 AsteroidShower::LaunchPoint(MeteorSide side, int index, int count, Random& random) {
    const float along = 2 * (index + 1 + random.Float(-0.5f, 0.5f)) / count - 1;
    const float across = side == MeteorSide::RIGHT || side == MeteorSide::TOP ? 1 : -1;
    const bool isVertical = side == MeteorSide::LEFT || side == MeteorSide::RIGHT;
    return LaunchFrame() * (isVertical ? Vec2{across, along} : Vec2{along, across});
}

void AsteroidMovement::Launch(BaseEnemy& asteroid, Flight flight) {
    asteroid.GetNode()->GetOrAdd<AsteroidMovement>()->flight = flight;
}

void AsteroidMovement::FixedUpdate() {
    if (!flight) return;
    if (flight->acceleration != 0)
        flight->speed = std::clamp(flight->speed + flight->acceleration * Time::step, minSpeed, maxSpeed);
    const Vec2 position = GetNode()->WorldPosition() + flight->direction * flight->speed * Time::step;
    GetNode()->SetWorldPosition(position);
    if (!Camera::PlayArea().Expanded(flight->margin).Contains(position))
        GameController::Instance()->RemoveEnemy(GetNode()->Get<BaseEnemy>(), false, true);
}

COMPONENT(AsteroidMovement)
