#include "game/bosses/framework/hit_box.h"

#include "platform/collision/collider.h"
#include "platform/graphics/visual.h"

namespace {

constexpr float flashTime = 0.09f;   // s

}   // namespace

void HitBox::OnCreate() {
    BaseEnemy::OnCreate();
    inScreen = true;
    SetSolid(alwaysOn);
}

void HitBox::Arm() {
    SetSolid(true);
    isBroken = false;
    invulnerable = true;
}

void HitBox::Break() {
    if (hitBoxType == HitBoxType::Vunerable) SetSolid(false);
    isBroken = true;
}

void HitBox::SetSolid(bool value) {
    for (Collider* collider : GetNode()->GetAllInChildren<Collider>()) collider->SetEnabled(value);
}

void HitBox::HitFlash() {
    if (flash.IsRunning()) return;
    flash = TweenValue(this, maxFlashAlpha, 0, flashTime, [this](float value) {
        for (Visual* part : hitRenderers) part->flash = value;
    });
}
