/*
 * Lays out a chain of pieces as a blade and moves it in two ways. Drawing and undrawing tween the
 * pieces to slots in the hand's local space, while a thrust places them in world space along a
 * planned path. The pieces run from the hand to the tip, and firstPiece splits them into those
 * kept in the hand and those of the blade. Draw and Thrust run in the one movement coroutine, so
 * starting either ends the other.
 */
#include "game/bosses/setpiece/angel_sword.h"

#include "game/battle/projectiles/aiming.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/visual.h"
#include "platform/scene/prefab.h"

namespace {

constexpr int chainLength = 21;        // pieces
constexpr float boundsMargin = 0.3f;   // units beyond the screen at which a thrust turns back
constexpr float holdTime = 0.4f;       // s, at full reach
constexpr float retreatFactor = 2;     // of the thrust's speed
constexpr float restTime = 0.3f;       // s after the retreat

}   // namespace

COMPONENT(AngelSwordPiece)
COMPONENT(AngelSword)

void AngelSwordPiece::LocalMove(Vec2 destination, float seconds, bool hideOnArrival) {
    // Captures by value, since it runs after this call has returned.
    auto arrive = [this, hideOnArrival] {
        if (hideOnArrival) Broke();
    };
    move.Stop();
    // A thrust leaves the pieces turned along its path, but in a straight blade they all point
    // down.
    GetNode()->SetLocalRotation(0);
    move = TweenLocalPosition(GetNode(), destination, seconds, {.ease = Ease::Linear, .onComplete = arrive});
    // A move without a duration takes effect within this call, not in a later frame.
    if (seconds <= 0) move.Finish();
}

void AngelSwordPiece::MoveTo(const SwordPath::Point& point) {
    Node* node = GetNode();
    move.Stop();
    // Restarts its collider, which would otherwise sweep across the jump between two legs.
    if (std::exchange(currentSegmentIndex, point.segment) != point.segment) node->SetActive(false);
    node->SetWorldPosition(point.position);
    node->SetWorldRotation(Facing(point.direction));
    node->SetActive(true);
}

void AngelSwordPiece::Broke() {
    GetNode()->SetActive(false);
    GetNode()->SetLocalPosition({});
    GetNode()->SetLocalRotation(0);
}

void AngelSword::OnCreate() {
    for (int index = 0; index < chainLength; ++index) {
        Node* piece = Instantiate(index + 1 < chainLength ? swordPiecePrefab : swordTipPrefab, GetNode());
        piece->Get<Visual>()->order = -index;   // each link overlaps the next
        pieces.push_back(piece->Get<AngelSwordPiece>());
        pieces.back()->Broke();
    }
}

void AngelSword::SetLength(const Blade& blade) {
    movement.Stop();
    // A blade of 8 takes 9 pieces with the one in the hand, so of 21 it starts at index 12. Asking
    // for more than the chain has gives index 0, the whole chain.
    firstPiece = pieces.size() - std::min(blade.pieceCount + 1, pieces.size());
}

Vec2 AngelSword::SlotOf(size_t index, float spacing) const {
    // The test also keeps the unsigned subtraction from wrapping. With firstPiece 12 and a spacing
    // of 0.55, the tip at index 20 gets y = -4.4.
    return {0, index < firstPiece ? 0 : -spacing * static_cast<float>(index - firstPiece)};
}

void AngelSword::DrawSword(float duration, Blade blade) {
    SetLength(blade);
    movement = StartCoroutine(Draw(duration, blade.spacing));
}

Coroutine AngelSword::Draw(float duration, float spacing) {
    // All pieces share this speed: a reach of 4.4 units in 0.2 s gives 22 units/s, and a hidden
    // piece leaves every 0.55 / 22 = 0.025 s.
    const float speed = SlotOf(pieces.size() - 1, spacing).Length() / duration;
    float due = 0;   // s until the next piece leaves; several may leave within one frame
    for (size_t index = pieces.size(); index-- > firstPiece;) {
        Node* piece = pieces[index]->GetNode();
        if (!piece->IsActive()) due += spacing / speed;
        // Waits to the nearest frame. What is left over, even if negative, carries on to the next
        // piece, so rounding doesn't add up along the chain.
        for (; due > Time::frame / 2; due -= Time::Delta()) co_await NextFrame{};
        piece->SetActive(true);
        const Vec2 slot = SlotOf(index, spacing);
        pieces[index]->LocalMove(slot, Distance(piece->LocalPosition(), slot) / speed);
    }
    // Keeps IsAttacking true until the tip has arrived.
    co_await Until{[this] { return !pieces.back()->isMoving(); }};
}

void AngelSword::UndrawSword(float duration, Blade blade) {
    SetLength(blade);
    // The way that the blade's innermost piece has to go sets the common speed. From a blade of 8
    // to one of 1, that is 7 * 0.55 = 3.85 units. The spacing as a minimum avoids dividing by zero
    // when that piece is already in the hand.
    const float reach = std::max(pieces[firstPiece]->GetNode()->LocalPosition().Length(), blade.spacing);
    for (size_t index = 0; index < pieces.size(); ++index) {
        Node* piece = pieces[index]->GetNode();
        if (index >= firstPiece) piece->SetActive(true);
        const Vec2 slot = SlotOf(index, blade.spacing);
        pieces[index]->LocalMove(slot, duration * Distance(piece->LocalPosition(), slot) / reach, index < firstPiece);
    }
}

// Moves nothing. Impale needs the same spacing as the plan.
SwordPath AngelSword::PlanImpale(Vec2 target, float spacing) const {
    return {{.start = GetNode()->WorldPosition(),
             .direction = -GetNode()->Up(),
             .target = target,
             .spacing = spacing,
             .steps = chainLength - 1,
             .bounds = Camera::PlayArea().Expanded(boundsMargin)},
            Random::gameplay};
}

void AngelSword::Impale(SwordPath path, float speed, float spacing) {
    movement.Stop();
    // The coroutine takes over the path, as it outlives this call.
    movement = StartCoroutine(Thrust(std::move(path), speed, spacing));
}

Coroutine AngelSword::Thrust(SwordPath path, float speed, float spacing) {
    // The thrust starts and ends with the tip where the current blade has it, 0.55 units out for a
    // blade of 1.
    const float rest = SlotOf(pieces.size() - 1, spacing).Length();
    co_await Slide(path, rest, path.Length(), speed, spacing);
    co_await Seconds{holdTime};
    co_await Slide(path, path.Length(), rest, speed * retreatFactor, spacing);
    // Puts the blade back into local slots, so that it follows the hand again.
    for (size_t index = firstPiece; index < pieces.size(); ++index) pieces[index]->LocalMove(SlotOf(index, spacing), 0);
    co_await Seconds{restTime};
}

// Moves the tip between two distances along the path. The other pieces follow it out of the hand.
Coroutine AngelSword::Slide(SwordPath path, float from, float to, float speed, float spacing) {
    for (float tip = from; tip != to;) {
        co_await NextFrame{};
        tip = MoveTowards(tip, to, speed * Time::Delta());
        for (size_t behind = 0; behind < pieces.size(); ++behind) {
            AngelSwordPiece* piece = pieces[pieces.size() - 1 - behind];
            const float distance = tip - spacing * static_cast<float>(behind);
            // Half a spacing of tolerance keeps a link that is due right at the hand from being
            // hidden by rounding. With the tip at 0.55, the next link is at 0 and shows, and the
            // third, at -0.55, is hidden.
            if (distance > -spacing / 2) piece->MoveTo(path.At(distance));
            else piece->Broke();
        }
    }
}
