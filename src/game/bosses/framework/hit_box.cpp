/*
 * Switches a boss part between solid, broken and invulnerable, passes damage meant for the whole
 * boss on to one part, and flashes parts that are hit.
 */
#include "game/bosses/framework/hit_box.h"

#include "platform/collision/collider.h"
#include "platform/graphics/visual.h"

namespace {

// Transparent, so it adds to the colours instead of covering them.
constexpr Color hitLight{1, 0.6f, 0.2f, 0};

}   // namespace

void HitBox::OnCreate() {
    BaseEnemy::OnCreate();
    inScreen = true;
    SetSolid(alwaysOn);
}

void HitBox::Arm() {
    SetSolid(true);
    isBroken = false;
    // Being solid and being vulnerable are separate: an armed part already blocks bullets, but
    // CanBeHurt stays false until this flag is cleared.
    invulnerable = true;
}

void HitBox::Break() {
    if (hitBoxType == HitBoxType::Vunerable) SetSolid(false);
    isBroken = true;
}

void HitBox::SetSolid(bool value) {
    for (Collider* collider : GetNode()->GetAllInChildren<Collider>()) collider->SetEnabled(value);
}

void HitBox::DamageNearest(const BaseEnemy& body, float damage) {
    std::vector<HitBox*> boxes = body.GetNode()->GetAllInChildren<HitBox>(Node::Filter::Active);
    std::erase_if(boxes, [](const HitBox* box) { return !box->CanBeHurt(); });
    auto distance = [&](const HitBox* box) {
        return Distance(box->GetNode()->WorldPosition(), body.GetNode()->WorldPosition());
    };
    // With no part that can be hurt, the damage is dropped.
    if (!boxes.empty()) std::ranges::min(boxes, {}, distance)->TakeDamage(damage);
}

void HitBox::HitFlash() {
    // Hits during a flash don't restart it, so under rapid fire it still fades out.
    if (flash.IsRunning()) return;
    for (Visual* part : hitRenderers) {
        // A part with a flash colour of its own keeps it.
        if (part->flashColor == Color{}) part->flashColor = hitLight;
    }
    flash = TweenValue(this, maxFlashAlpha, 0, flashTime, [this](float value) {
        for (Visual* part : hitRenderers) part->flash = value;
    });
}
