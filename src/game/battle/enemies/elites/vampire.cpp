#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/elites/elite.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "game/data/levels/bezier_curve.h"
#include "game/data/static.h"

namespace {

constexpr float batCoolDown = 10;    // s, with the charge
constexpr float batCharge = 0.5f;    // s
constexpr float batSpeed = 10;       // units/s, of the straight one
constexpr float swoopTime = 2;       // s, of the curving ones
constexpr float dashCoolDown = 15;   // s
constexpr int dashRows = 3;
constexpr float dashMargin = 3;        // units beyond the side edges
constexpr float dashTime = 1;          // s
constexpr float warningTime = 0.5f;    // s
constexpr float warningWidth = 0.6f;   // units

// How far down its attacks reach. It depends on x, so that vampires side by side cover different rows.
float Reach(Vec2 position) { return Static::MaxY() + position.x; }

}   // namespace

// Releases three bats, and dashes across the screen in three rows. The two attacks never overlap.
class Vampire : public Elite {
public:
    void StartSelfBehavior() override;
    void Die(bool killed) override;

private:
    Coroutine TripleBat();
    Bullet* ReleaseBat(float speed);
    Coroutine SwarnAttack();
    Coroutine Dash(float x);

    WarningLine* aoeWarning = nullptr;
    bool isAttacking = false;
    PROPERTIES(Elite, aoeWarning)
};

void Vampire::StartSelfBehavior() {
    isAttacking = false;
    StartCoroutine(TripleBat());
    StartCoroutine(SwarnAttack());
}

Coroutine Vampire::TripleBat() {
    for (;;) {
        while (isAttacking) co_await NextFrame{};
        isAttacking = true;
        co_await Charge(batCharge);
        const Vec2 from = GetNode()->WorldPosition();
        const float reach = Reach(from);
        for (float x : {Static::MinX() - 1, Static::MaxX() + 1}) {
            Node* bat = ReleaseBat(0)->GetNode();
            auto path =
                BezierCurve::GetQuadraticBezierCurve(1, from, from - Vec2{0, 0.8f * reach}, {x, from.y - 1.5f * reach});
            TweenPath(bat, std::move(path), swoopTime, {.facing = 90},
                      {.onComplete = [bat] { bat->SetActive(false); }});
        }
        ReleaseBat(batSpeed);
        isAttacking = false;
        co_await Seconds{batCoolDown - batCharge};
    }
}

Bullet* Vampire::ReleaseBat(float speed) {
    Bullet* bat = FireBullet(bulletName, GetNode()->WorldPosition(), {0, -1}, speed);
    GameController::Instance()->UnlistEnemyBullet(bat);
    return bat;
}

// Moves in the formation's space, so that it finds its slot again however that has swung.
Coroutine Vampire::SwarnAttack() {
    Node* node = GetNode();
    const Vec2 slot = node->LocalPosition();
    const float rowSpacing = Reach(node->WorldPosition()) / dashRows, outside = Static::MaxX() + dashMargin;
    for (;;) {
        while (isAttacking) co_await NextFrame{};
        isAttacking = true;
        co_await Dash(outside);
        for (int row = 1; row <= dashRows; ++row) {
            node->SetLocalPosition({-outside, slot.y - rowSpacing * row});
            const Vec2 start = node->WorldPosition();
            co_await aoeWarning->Warn(start, {outside, start.y}, warningWidth, warningTime);
            co_await Dash(outside);
        }
        node->SetLocalPosition({-outside, slot.y});
        co_await Dash(slot.x);
        isAttacking = false;
        co_await Seconds{dashCoolDown - dashTime};
    }
}

Coroutine Vampire::Dash(float x) {
    InGameSound::Instance()->EnemyDive();
    TriggerAction({.index = 1});
    co_await TweenLocalX(GetNode(), x, dashTime);
}

void Vampire::Die(bool killed) {
    Elite::Die(killed);
    aoeWarning->GetNode()->SetActive(false);
}

COMPONENT(Vampire)
