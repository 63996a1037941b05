/*
 * Moves a clone through three phases: unfolding, flying and vanishing. The direction doubles as
 * the phase flag, because Update only turns the wings while it is zero. Launch resets everything
 * and starts CloneReady, which switches on the collider and sets the first direction. From then on
 * Update moves the clone and Bounce steers it at the edges, until the bounces run out or the ship
 * calls Disappear.
 */
#include "game/battle/player/ships/corvus_clone.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/data/static.h"

constexpr float readyTime = 1;          // s
constexpr float maxRotateSpeed = 540;   // degrees/s
constexpr float edgeMargin = 0.3f;      // units
constexpr int maxBounces = 3;
constexpr float minBounceAngle = 30;         // degrees
constexpr float minBounceInterval = 0.35f;   // s
constexpr float smokeTime = 0.5f;            // s

void CorvusClone::Launch(float damage, float speed, Node* motherShip) {
    Setup(damage);
    // Replaces the whole state, so a reused clone starts with no bounces and its first edge
    // counts.
    state = {.moveSpeed = speed};
    direction = {};
    boxCollider->SetEnabled(false);
    cloneObj->SetActive(true);
    smoke->Play();
    state.gettingReady = StartCoroutine(CloneReady(motherShip));
}

// Holds the ship as a Ref because it may be gone when the wait ends; the clone then flies straight
// up.
Coroutine CorvusClone::CloneReady(Ref<Node> motherShip) {
    // `wings` needs a child for each entry in wingPositions.
    for (size_t index = 0; index < wingPositions.size(); ++index) {
        Node* wing = wings->Child(index);
        wing->SetLocalPosition({});
        wing->SetLocalScale(0.5f);
        TweenLocalPosition(wing, wingPositions[index], readyTime);
        TweenLocalScale(wing, 1, readyTime);
    }
    // Holds back the rest until the wings are at full speed. Halfway through, at 0.5 s, they turn
    // at 270 degrees/s.
    co_await TweenValue(this, 0, maxRotateSpeed, readyTime, [this](float speed) { state.rotateSpeed = speed; },
                        {.ease = Ease::Linear});
    boxCollider->SetEnabled(true);
    Node* enemy = motherShip ? GameController::Instance()->EnemyNearestToObject(motherShip) : nullptr;
    direction = enemy ? DirectionTo(*enemy) : Vec2{0, 1};
}

Vec2 CorvusClone::DirectionTo(const Node& enemy) const {
    Vec2 offset = enemy.WorldPosition() - GetNode()->WorldPosition();
    // An enemy at the very same spot gives no direction, and a zero result would freeze the clone.
    return offset == Vec2{} ? Vec2{0, 1} : offset.Normalized();
}

void CorvusClone::Update() {
    wings->SetLocalRotation(wings->LocalRotation() + state.rotateSpeed * Time::Delta());
    if (direction == Vec2{} || Time::Delta() == 0) return;
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() + direction * state.moveSpeed * Time::Delta());
    Bounce();
}

// At an edge it aims at an enemy, or is reflected if there is none.
void CorvusClone::Bounce() {
    Vec2 position = GetNode()->WorldPosition(), corner{Static::MaxX(), Static::MaxY()};
    // Only on the way out, or a clone that is still beyond the edge would be turned back again.
    bool atSide = std::abs(position.x) > corner.x - edgeMargin && position.x * direction.x > 0;
    // With MaxY at 5, a clone at 4.8 is past 4.7 and turns if it is moving up, but not if it is
    // moving down.
    bool atEnd = std::abs(position.y) > corner.y - edgeMargin && position.y * direction.y > 0;
    if (!atSide && !atEnd) return;

    std::vector<BaseEnemy*> enemies = GameController::Instance()->Enemies();
    std::erase_if(enemies, [](const BaseEnemy* enemy) { return !enemy->inScreen; });
    if (atSide) {
        // The side walls pick the first enemy on screen, the top and bottom a random one. In a
        // corner both blocks run, so the second has the last word.
        direction =
            enemies.empty() ? ::Bounce(direction, Wall::Side, minBounceAngle) : DirectionTo(*enemies[0]->GetNode());
        // Changes only the local copy, which places the effect on the edge. The clone itself isn't
        // moved.
        position.x = std::copysign(corner.x, position.x);
    }
    if (atEnd) {
        direction = enemies.empty() ? ::Bounce(direction, Wall::TopOrBottom, minBounceAngle)
                                    : DirectionTo(*Random::gameplay.Pick(enemies)->GetNode());
        position.y = std::copysign(corner.y, position.y);
    }

    // The new direction stands even when the touch comes too soon to count.
    if (Time::Now() <= state.nextBounceTime) return;
    state.nextBounceTime = Time::Now() + minBounceInterval;
    // Bounces 1 to 3 show the effect; the fourth ends the clone.
    if (++state.bounces > maxBounces) Disappear();
    else PlayEffect(flareExplodeName, position);
}

void CorvusClone::Disappear() {
    // A second call stops here, so the clone isn't returned to the pool twice.
    if (!cloneObj->IsActive()) return;
    // Otherwise CloneReady could switch the collider back on and set a direction after the clone
    // has vanished.
    state.gettingReady.Stop();
    direction = {};
    boxCollider->SetEnabled(false);
    cloneObj->SetActive(false);
    smoke->Play();
    Pooling::Instance().ReturnFlare(this, smokeTime);
}

COMPONENT(CorvusClone)
