#include "platform/ui/tooltip.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/text.h"
#include "platform/input/touch.h"
#include "platform/ui/layout.h"
#include "platform/ui/popup_transition.h"

namespace engine {

namespace {
constexpr float margin = 24;         // to the screen's edge
constexpr float pointerInset = 40;   // to the plate's corners
constexpr float gap = 6;             // between the pointer and the target
}   // namespace

void Tooltip::SetText(const std::string& message) {
    if (auto* text = GetNode()->GetInChildren<Text>()) text->text = message;
}

// This node is positioned at the pointer's tip, with the plate offset from it.
void Tooltip::PointAt(const Node& target, float seconds) {
    if (!plate || !pointer || !GetNode()->Parent()) return;
    shownAt = Time::RealNow();
    endsAt = seconds > 0 ? shownAt + seconds : 0;
    plate->Get<Layout>()->UpdateLayout();
    Vec2 size = plate->Get<Layout>()->Size(), screen = Camera::CanvasSize() * 0.5f;
    const Layout* layout = target.Get<Layout>();
    Rect rect = layout ? layout->LocalRect() : Rect{};
    float height = pointer->Get<Layout>()->Size().y;

    Vec2 above = target.ToWorld({rect.Center().x, rect.max.y}) * canvasUnits;
    bool isAbove = above.y + gap + height + size.y + margin < screen.y;
    Vec2 tip = isAbove ? above : target.ToWorld({rect.Center().x, rect.min.y}) * canvasUnits;
    float side = isAbove ? 1 : -1;
    tip.x = std::clamp(tip.x, margin + pointerInset - screen.x, screen.x - margin - pointerInset);
    tip.y += gap * side;
    GetNode()->SetWorldPosition(tip / canvasUnits);

    float maxX = std::max(screen.x - margin - size.x / 2, 0.0f);
    plate->SetLocalPosition({std::clamp(tip.x, -maxX, maxX) - tip.x, side * (height + size.y / 2 - 1)});
    pointer->SetLocalPosition({0, side * height / 2});
    pointer->SetLocalScale({1, side});   // the sprite points down
}

void Tooltip::HideAfter(float seconds) { endsAt = Time::RealNow() + seconds; }

void Tooltip::Update() {
    bool isTouched = std::any_of(Touch::Fingers().begin(), Touch::Fingers().end(),
                                 [](const Finger& finger) { return finger.isNew; });
    if ((!isTouched || Time::RealNow() <= shownAt) && (endsAt == 0 || Time::RealNow() < endsAt)) return;
    if (auto* transition = GetNode()->Get<PopupTransition>()) transition->Hide();
    else GetNode()->SetActive(false);
}

COMPONENT(Tooltip)

}   // namespace engine
