/*
 * Runs the repeating attack of a formation enemy that falls through the screen. DiverDive waits
 * for the inherited `shooting` flag to clear, sets it, then runs Charge, which detaches the enemy
 * from its formation, and Plunge, which makes the passes. FlyBack attaches it again and clears the
 * flag when its tween completes. It relies on the parent and local position that Charge saved. If
 * the formation has gone by the end of a plunge, the cycle stops and the enemy is removed.
 */
#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/elites/raider.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/graphics/trail.h"

namespace {

constexpr float chargeTime = 0.5f;     // s
constexpr float shakeAmount = 0.05f;   // units to each side
constexpr int passes = 3;
constexpr float chargeSpeed = 15;     // units/s
constexpr float beyondEdge = 0.5f;    // units past the top and bottom edges, off screen
constexpr float returnTime = 0.25f;   // s per unit
constexpr float laneWidth = 0.6f;     // units, of the warning

}   // namespace

// Shakes, then plunges straight down the screen several times, re-entering above the ship.
class Diver : public Raider {
public:
    void StartSelfBehavior() override { StartCoroutine(DiverDive()); }
    void Die(bool killed) override;

private:
    Coroutine DiverDive();
    Coroutine Charge();
    Coroutine Plunge();
    Tween FlyBack();
    void Teleport(Vec2 position);
    void WarnOfLane(float delay);
    void ShowFx(bool value);

    Visual* bodyFx = nullptr;   // glow over the body; brightens during the charge
    Trail* diveTrail = nullptr;
    WarningLine* laneWarning = nullptr;
    Node* chargeFx = nullptr;   // from the charge to the end of the plunge
    Ref<Node> parent;           // the formation that it left
    Vec2 positionInFormation;

    PROPERTIES(Raider, bodyFx, chargeFx, diveTrail, laneWarning)
};

Coroutine Diver::DiverDive() {
    for (;;) {
        co_await Until{[this] { return !shooting; }};
        shooting = true;
        co_await Charge();
        co_await Plunge();
        // The enemy is detached and below the screen here, so if its formation was destroyed or
        // deactivated meanwhile, it has nowhere to return to.
        if (!parent || !parent->IsActiveInHierarchy()) break;
        Tween back = FlyBack();
        // The flight back runs during this wait, so the longer of the two decides the pause: a 2 s
        // flight and a 5 s wait give 5 s, not 7.
        co_await Seconds{6 + Random::gameplay.Int(-20, 20) * 0.1f};
        co_await back;
    }
    // The formation is gone.
    GameController::Instance()->RemoveEnemy(this, false, true);
}

Coroutine Diver::Charge() {
    ShowFx(true);
    LoopingSound sound(&InGameSound::EliteChargeLoop);
    Node* node = GetNode();
    // Must be read before detaching, while the local position is still relative to the formation.
    positionInFormation = node->LocalPosition();
    parent = node->Parent();
    node->SetParent(nullptr);
    Vec2 origin = node->WorldPosition();
    WarnOfLane(chargeTime);
    for (float time = 0; time < chargeTime; time += Time::Delta()) {
        float angle = Random::gameplay.Float(0, 360);
        // Offsets are taken from the fixed origin, not from the last position, so the shake can't
        // drift away.
        node->SetWorldPosition(origin + FromAngle(angle) * Random::gameplay.Float(0, shakeAmount));
        bodyFx->alpha = time / 2;
        co_await NextFrame{};
    }
    bodyFx->alpha = 1;
}

Coroutine Diver::Plunge() {
    animator->Trigger("Plunge");
    // Has to come after Charge, whose ShowFx call switches the trail off.
    diveTrail->SetEnabled(true);
    LoopingSound sound(&InGameSound::EliteDiveLoop);
    Node* node = GetNode();
    for (int pass = 1;; ++pass) {
        while (node->WorldPosition().y > Static::MinY() - beyondEdge) {
            node->SetWorldPosition(node->WorldPosition() - Vec2{0, chargeSpeed * Time::Delta()});
            co_await NextFrame{};
        }
        // Leaves before the teleport, so three passes make two re-entries, and FlyBack does the
        // last jump.
        if (pass == passes) break;
        float offsetX = Random::gameplay.Int(-10, 11) / 10.0f;
        Teleport({GameController::ShipPosition().x + offsetX, Static::MaxY() + beyondEdge});
        WarnOfLane(0);
    }
    ShowFx(false);
}

Tween Diver::FlyBack() {
    Node* node = GetNode();
    Teleport({0, Static::MaxY() + beyondEdge});
    // Attached first, so that the distance below is measured within the formation: 8 units take 8
    // * 0.25 = 2 s.
    node->SetParent(parent);
    node->SetLocalRotation(0);
    return TweenLocalPosition(node, positionInFormation,
                              returnTime * Distance(node->LocalPosition(), positionInFormation),
                              {.onComplete = [this] { shooting = false; }});
}

void Diver::Teleport(Vec2 position) {
    GetNode()->SetWorldPosition(position);
    diveTrail->Clear();
}

// The line lasts until the plunge, which starts in `delay` seconds, reaches the bottom edge.
void Diver::WarnOfLane(float delay) {
    const Vec2 from = GetNode()->WorldPosition(), to{from.x, Static::MinY()};
    // For example, 9 units above the bottom edge with a delay of 0.5 s: 0.5 + 9 / 15 = 1.1 s.
    laneWarning->Warn(from, to, laneWidth, delay + Distance(from, to) / chargeSpeed);
}

void Diver::ShowFx(bool value) {
    chargeFx->SetActive(value);
    diveTrail->SetEnabled(false);
    animator->Trigger(value ? "Charge" : "Idle");
    bodyFx->alpha = 0;
}

void Diver::Die(bool killed) {
    Raider::Die(killed);
    laneWarning->GetNode()->SetActive(false);
    ShowFx(false);
}

COMPONENT(Diver)
