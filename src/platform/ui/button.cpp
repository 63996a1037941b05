/*
 * Turns touches into taps, holds and press callbacks, and shows the pressed, disabled and busy
 * states on the node. OnTouchBegin sets flags that OnTouchMove and the hold timer update;
 * OnTouchEnd judges the tap from them before OnTouchCancel clears them. OnTouchCancel also ends a
 * press when the button becomes busy or stops being interactable. Press movement goes through
 * SetDepth, which applies only the change since its last value.
 */
#include "platform/ui/button.h"

#include "platform/audio/mixer.h"
#include "platform/base/settings.h"
#include "platform/graphics/group.h"
#include "platform/graphics/text.h"
#include "platform/ui/button_sprite.h"
#include "platform/ui/layout.h"

namespace engine {

namespace {

constexpr float pressedDepth = 6, disabledDepth = 8;   // canvas units; a disabled face sinks by the whole lip
constexpr float pressedShrink = 0.06f;                 // scale lost by a pressed button without a ButtonSprite
constexpr float pressTime = 0.06f, releaseTime = 0.12f;
constexpr float holdTime = 0.5f;

}   // namespace

bool CallInParents(Node& node, const std::string& method, const Json& argument) {
    for (Node* ancestor = &node; ancestor; ancestor = ancestor->Parent()) {
        for (size_t index = 0; index < ancestor->Components().size(); ++index) {
            if (ancestor->Components()[index]->Call(method, argument)) return true;
        }
    }
    LogError(node.name + " calls " + method + ", but no component on it or its ancestors has that method");
    return false;
}

void Button::OnCreate() {
    sprite = GetNode()->Get<ButtonSprite>();
    // Skipped for an interactable button, whose branch would raise the layout by 8 units that were
    // never taken off.
    if (!IsInteractable()) OnInteractableChange();
}

void Button::Tap() {
    // The called method may destroy the button, so it gets copies of the members, and `self` is
    // checked before onTap.
    Ref<Button> self = this;
    if (!sound.IsEmpty()) Mixer::Instance().Play(SoundGroup::Effects, sound.name, {});
    if (!calls.empty()) CallInParents(*GetNode(), std::string(calls), Json(argument));
    if (self) InvokeCallback(onTap);
}

void Button::OnTouchBegin(const Finger&) {
    if (IsBusy()) return;
    // Without this block isPressed stays false, so releasing a non-interactable button is no tap,
    // though onPress is still told.
    if (IsInteractable()) {
        isPressed = true;
        SetDown(true);
        if (onHold) holdTimer = StartCoroutine(DetectHold());
    }
    isTouched = true;
    InvokeCallback(onPress, true);
}

Coroutine Button::DetectHold() {
    co_await RealSeconds(holdTime);
    // A finger that is off the button at this moment forfeits the hold; if it slides back, its
    // release is still a tap.
    if (!isDown) co_return;
    isHeld = true;
    InvokeCallback(onHold, true);
}

void Button::OnTouchMove(const Finger& finger) {
    if (isPressed) SetDown(IsUnder(finger));
}

void Button::OnTouchEnd(const Finger& finger) {
    bool isTap = isPressed && !isHeld && IsUnder(finger);
    OnTouchCancel();
    if (isTap) Tap();
}

void Button::OnTouchCancel() {
    isPressed = false;
    SetDown(false);
    holdTimer.Stop();
    // Each flag is cleared before its callback, so a callback that cancels the touch again, such
    // as through SetBusy, isn't told twice.
    if (std::exchange(isHeld, false)) InvokeCallback(onHold, false);
    if (std::exchange(isTouched, false)) InvokeCallback(onPress, false);
}

void Button::OnDisable() {
    Touchable::OnDisable();
    pressAnimation.Stop();
    isPressed = isDown = false;
    SetDepth(0);
}

void Button::OnInteractableChange() {
    if (!IsInteractable()) OnTouchCancel();
    if (!sprite) return;
    bool disabled = !IsInteractable();
    // OnTouchCancel may just have started a release animation. SetDepth has to come before
    // SetPressDepth below, whose value it would overwrite.
    pressAnimation.Stop();
    SetDepth(0);
    sprite->SetDisabled(disabled);
    sprite->SetPressDepth(disabled ? disabledDepth : 0);
    // The offset is changed relative to its current value, so disabled and enabled calls have to
    // alternate or the button drifts by 8 units.
    if (Layout* layout = GetNode()->Get<Layout>())
        layout->SetOffset(layout->Offset() + Vec2{0, disabled ? -disabledDepth : disabledDepth});
    // Grey out text and icons with the flash, which leaves their own colours intact.
    for (Visual* visual : GetNode()->GetAllInChildren<Visual>()) {
        bool isText = dynamic_cast<Text*>(visual) != nullptr;
        if (dynamic_cast<Group*>(visual) || (visual == sprite && !sprite->disabledPicture.empty())) continue;
        visual->flash = !disabled ? 0 : isText ? 1 : 0.5f;
        const EngineSettings::Skin& skin = GetEngineSettings().skin;
        visual->flashColor = isText ? skin.disabledText : skin.disabledButton;
    }
}

// Press animation

void Button::SetDown(bool value) {
    // OnTouchMove calls this on every move; without the check each one would restart the
    // animation.
    if (isDown == value) return;
    isDown = value;
    pressAnimation.Stop();
    if (value) pressAnimation = StartCoroutine(AnimateDepth(1, pressTime, Ease::OutQuad));
    else pressAnimation = StartCoroutine(AnimateDepth(0, releaseTime, Ease::OutBack));
}

Coroutine Button::AnimateDepth(float to, float seconds, Ease ease) {
    // Starting from the current depth lets a quick release reverse a half-finished press without a
    // jump.
    float from = depth;
    for (float elapsed = Time::RealDelta(); elapsed < seconds; elapsed += Time::RealDelta()) {
        SetDepth(Lerp(from, to, ApplyEase(ease, elapsed / seconds)));
        co_await NextFrame();
    }
    SetDepth(to);
}

void Button::SetDepth(float value) {
    // Applying differences preserves position and scale set elsewhere. Going from 0 to 0.5 lowers
    // a sprite button by 3 units; without a sprite the scale factors 0.97 and then 0.94 / 0.97
    // multiply to 0.94.
    float previous = std::exchange(depth, value);
    if (previous == value) return;
    Node* node = GetNode();
    if (sprite) {
        node->SetLocalPosition(node->LocalPosition() - Vec2{0, (value - previous) * pressedDepth});
        sprite->SetPressDepth(value * pressedDepth);
    } else node->SetLocalScale(node->LocalScale() * ((1 - value * pressedShrink) / (1 - previous * pressedShrink)));
}

// Busy state

void Button::SetBusy(bool value) {
    if (value == IsBusy()) return;
    auto* layout = GetNode()->Get<Layout>();
    if (value) {
        OnTouchCancel();
        // Freeze the size while the children are hidden.
        if (layout) {
            savedSize = {layout->width, layout->height};
            layout->width = layout->Size().x;
            layout->height = layout->Size().y;
        }
        // Only active children are recorded, so those already hidden stay hidden afterwards. The
        // spinner is created after this loop, or it would be hidden too.
        for (size_t index = 0; index < GetNode()->ChildCount(); ++index) {
            Node* child = GetNode()->Child(index);
            if (!child->IsActive()) continue;
            hiddenChildren.emplace_back(child);
            child->SetActive(false);
        }
        spinner = Instantiate(GetEngineSettings().busyPrefab, GetNode());
    } else {
        spinner->Destroy();
        if (layout) {
            layout->width = savedSize.x;
            layout->height = savedSize.y;
        }
        for (Node* child : std::exchange(hiddenChildren, {})) {
            // A child may have been destroyed while the button was busy.
            if (child) child->SetActive(true);
        }
    }
}

COMPONENT(Button)

}   // namespace engine
