#include "platform/ui/tooltip.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/text.h"
#include "platform/input/touch.h"
#include "platform/ui/area.h"
#include "platform/ui/opening.h"

namespace engine {

namespace {
constexpr float margin = 24;         // to the screen's edge
constexpr float pointerInset = 40;   // to the plate's corners
constexpr float away = 6;            // from the thing
}   // namespace

void Tooltip::Say(const std::string& said) {
    if (auto* text = GetNode()->GetBelow<Text>()) text->text = said;
}

// This node stands at the pointer's tip; the plate lies beside it.
void Tooltip::PointAt(const Node& target, float seconds) {
    if (!plate || !pointer || !GetNode()->Parent()) return;
    shownAt = Time::RealNow();
    endsAt = seconds > 0 ? shownAt + seconds : 0;
    plate->Get<Area>()->Lay();
    Vec2 size = plate->Get<Area>()->Size(), screen = Camera::CanvasSize() * 0.5f;
    const Area* area = target.Get<Area>();
    Box room = area ? area->Room() : Box{};
    float height = pointer->Get<Area>()->Size().y;

    Vec2 above = target.ToWorld({room.Middle().x, room.max.y}) * canvasUnits;
    bool isAbove = above.y + away + height + size.y + margin < screen.y;
    Vec2 tip = isAbove ? above : target.ToWorld({room.Middle().x, room.min.y}) * canvasUnits;
    float side = isAbove ? 1 : -1;
    tip.x = std::clamp(tip.x, margin + pointerInset - screen.x, screen.x - margin - pointerInset);
    tip.y += away * side;
    GetNode()->SetPosition(tip / canvasUnits);

    float free = std::max(screen.x - margin - size.x / 2, 0.0f);
    plate->SetPlace({std::clamp(tip.x, -free, free) - tip.x, side * (height + size.y / 2 - 1)});
    pointer->SetPlace({0, side * height / 2});
    pointer->SetScale({1, side});   // drawn pointing down
}

void Tooltip::Frame() {
    bool isTouched = std::any_of(Touch::Fingers().begin(), Touch::Fingers().end(),
                                 [](const Finger& finger) { return finger.isNew; });
    if ((!isTouched || Time::RealNow() <= shownAt) && (endsAt == 0 || Time::RealNow() < endsAt)) return;
    if (auto* opening = GetNode()->Get<Opening>()) opening->Hide();
    else GetNode()->SetActive(false);
}

COMPONENT(Tooltip)

}   // namespace engine
