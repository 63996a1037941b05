#include "platform/graphics/visual.h"

#include "platform/graphics/view.h"

namespace engine {

void Visual::Created() {
    if (size != Vec2{} && room.Size() == Vec2{}) SetSize(size);
}

void Visual::Taken() {
    if (firstLook) static_cast<Look&>(*this) = *firstLook;
    else firstLook = *this;
}

void Visual::Enabled() {
    View::Join(*this);
    Shown();
}

void Visual::Disabled() {
    View::Leave(*this);
    Hidden();
}

void Visual::SetRoom(Box value) {
    room = value;
    RoomChanged();
}

void Visual::SetSize(Vec2 value) {
    Vec2 old = Size();
    Vec2 pivot{old.x > 0 ? -room.min.x / old.x : 0.5f, old.y > 0 ? -room.min.y / old.y : 0.5f};
    SetRoom({-value * pivot, value * (Vec2{1, 1} - pivot)});
}

namespace {

// Tweens a field from its value when the tween starts.
template <class Value>
Tween TweenField(Visual* owner, Value Look::*field, Value to, Pace pace, Tweening options) {
    if (!owner) return {};
    auto from = std::make_shared<Value>();
    auto begin = [=] {
        *from = owner->*field;
        if constexpr (std::is_same_v<Value, float>) return pace.For(to - *from);
        else return pace.For(1);
    };
    return Tweens::Run(
        owner->GetNode(), begin, [=](float t) { owner->*field = Mix(*from, to, t); }, std::move(options));
}

}   // namespace

Tween ColorTo(Visual* visual, Color color, Pace pace, Tweening options) {
    return TweenField(visual, &Look::color, color, pace, std::move(options));
}
Tween AlphaTo(Visual* visual, float alpha, Pace pace, Tweening options) {
    return TweenField(visual, &Look::alpha, alpha, pace, std::move(options));
}
Tween FlashTo(Visual* visual, float flash, Pace pace, Tweening options) {
    return TweenField(visual, &Look::flash, flash, pace, std::move(options));
}

Tween Blink(Visual* visual, float seconds) {
    if (visual) visual->flash = 1;
    return FlashTo(visual, 0, seconds, {.ease = Ease::InQuad});
}

Tween SizeTo(Visual* visual, Vec2 size, Pace pace, Tweening options) {
    if (!visual) return {};
    auto from = std::make_shared<Vec2>();
    auto begin = [=] {
        *from = visual->Size();
        return pace.For(Distance(*from, size));
    };
    return Tweens::Run(
        visual->GetNode(), begin, [=](float t) { visual->SetSize(Mix(*from, size, t)); }, std::move(options));
}

}   // namespace engine
