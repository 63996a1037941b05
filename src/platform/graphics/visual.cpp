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
    // Where in the room the node stands.
    Vec2 share{old.x > 0 ? -room.min.x / old.x : 0.5f, old.y > 0 ? -room.min.y / old.y : 0.5f};
    SetRoom({-value * share, value * (Vec2{1, 1} - share)});
}

namespace {

// From a field's value at the start to another one.
template <class Value>
Tween FieldTo(Visual* owner, Value Look::*field, Value to, Pace pace, Tweening how) {
    if (!owner) return {};
    auto from = std::make_shared<Value>();
    auto begin = [=] {
        *from = owner->*field;
        if constexpr (std::is_same_v<Value, float>) return pace.For(to - *from);
        else return pace.For(1);
    };
    return Tweens::Run(
        owner->GetNode(), begin, [=](float share) { owner->*field = Mix(*from, to, share); }, std::move(how));
}

}   // namespace

Tween ColorTo(Visual* visual, Color color, Pace pace, Tweening how) {
    return FieldTo(visual, &Look::color, color, pace, std::move(how));
}
Tween AlphaTo(Visual* visual, float alpha, Pace pace, Tweening how) {
    return FieldTo(visual, &Look::alpha, alpha, pace, std::move(how));
}
Tween FlashTo(Visual* visual, float flash, Pace pace, Tweening how) {
    return FieldTo(visual, &Look::flash, flash, pace, std::move(how));
}

Tween Blink(Visual* visual, float seconds) {
    if (visual) visual->flash = 1;
    return FlashTo(visual, 0, seconds, {.ease = Ease::InQuad});
}

Tween SizeTo(Visual* visual, Vec2 size, Pace pace, Tweening how) {
    if (!visual) return {};
    auto from = std::make_shared<Vec2>();
    auto begin = [=] {
        *from = visual->Size();
        return pace.For(Distance(*from, size));
    };
    return Tweens::Run(
        visual->GetNode(), begin, [=](float share) { visual->SetSize(Mix(*from, size, share)); }, std::move(how));
}

}   // namespace engine
