/*
 * Moves a shard that is either held by the boss, where it bobs, or detached, where it is thrown on
 * demand. Each throw and each change of holder first cancels the running coroutines, tweens and
 * warning, so that no two of them write the node's position at once. A throw fixes its landing
 * point at the start and then warns, turns, flies and hits in one coroutine, whose handle tells
 * callers when it is done.
 */
#include "game/bosses/scaled/fulguros_shatter.h"

#include "game/battle/effects/camera_shake.h"
#include "game/battle/effects/play_effect.h"
#include "game/battle/projectiles/aiming.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"

namespace {

constexpr float bottomChance = 0.3f;
constexpr float turnTime = 0.1f, aimTime = 0.5f;   // s
constexpr float warningWidth = 0.7f;               // units
constexpr float tipLength = 0.6f;                  // units; the tip reaches the edge first
constexpr float landingShake = 0.1f;               // s

}   // namespace

void FulgurosShatter::Validate(Reader& reader) const {
    if (leftPositions.empty() || rightPositions.empty()) reader.Error("needs landing spots on both sides");
}

void FulgurosShatter::OnEnable() { StartCoroutine(Bobing()); }

void FulgurosShatter::InitShard(bool onLeft) {
    CancelAllAction();
    onTheLeft = onLeft;
    inBottom = false;
    // Has to be read while the shard is still attached; BackToParent brings the shard home to this
    // node.
    parent = GetNode()->Parent();
    GetNode()->SetParent(nullptr);
    dangerGlow->SetActive(true);
    // Started after the detachment, because Bobing takes the local position at its start as its
    // centre.
    StartCoroutine(Bobing());
}

Coroutine FulgurosShatter::Bobing() {
    const Vec2 origin = GetNode()->LocalPosition();
    for (float time = 0;; time += Time::Delta()) {
        // The peak speed works out as bobMaxSpeed. The defaults give sin(3t), one swing in about
        // 2.1 s, and it sets out downwards.
        GetNode()->SetLocalPosition(origin - Vec2{0, bobOffset * std::sin(time * bobMaxSpeed / bobOffset)});
        co_await NextFrame{};
    }
}

void FulgurosShatter::ChangeShardPosition(float moveSpeed) {
    CancelAllAction();
    Random& random = Random::gameplay;
    onTheLeft = !onTheLeft;
    // Never the bottom twice in a row: the chance is 30% after a side landing and zero after a
    // bottom one.
    inBottom = random.Chance(bottomChance) && !inBottom;
    const Vec2 spot = random.Pick(onTheLeft ? leftPositions : rightPositions);
    // Int leaves out its end, so the jitter runs from -0.5 to 0.4 units.
    const float jitter = static_cast<float>(random.Int(-5, 5)) / 10;
    const Vec2 destination = inBottom ? Vec2{spot.x + jitter, Static::MinY()}
                                      : Vec2{onTheLeft ? Static::MinX() : Static::MaxX(), spot.y + jitter};
    flight = StartCoroutine(ChangePosition(destination, moveSpeed));
}

Coroutine FulgurosShatter::ChangePosition(Vec2 destination, float moveSpeed) {
    const Vec2 start = GetNode()->WorldPosition();
    const float distance = Distance(start, destination);
    warningLine->Warn(start, destination, warningWidth, aimTime + distance / moveSpeed);
    TweenLocalRotation(GetNode(), Facing(destination - start), turnTime);
    co_await Seconds{aimTime};
    InGameSound::Instance()->BossClawThrough();
    const Tween move = TweenWorldPosition(GetNode(), destination, distance / moveSpeed, {.ease = Ease::Linear});
    // A flight of 6 units at 15 units/s takes 0.4 s, but the hit comes after 5.4 / 15 = 0.36 s,
    // when the tip arrives.
    co_await Seconds{(distance - tipLength) / moveSpeed};
    PlayEffect("Fulguros_Crystal_HiT", destination);
    CameraShake::Instance().Shake(landingShake, 0.3f);
    co_await move;
}

void FulgurosShatter::CancelAllAction() {
    StopCoroutines();
    Tweens::StopAll(*GetNode());
    warningLine->GetNode()->SetActive(false);
}

void FulgurosShatter::BackToParent() {
    CancelAllAction();
    // A shard that has a parent was never sent out or is back already.
    if (GetNode()->Parent()) return;
    PlayEffect("Fulguros_Crystal_HiT", GetNode()->WorldPosition());
    dangerGlow->SetActive(false);
    GetNode()->SetParent(parent);
    GetNode()->SetLocalPosition({});
    GetNode()->SetLocalRotation(0);
    GetNode()->SetLocalScale(1);
}

COMPONENT(FulgurosShatter)
