#include "platform/ui/glint.h"

#include "platform/input/touch.h"
#include "platform/ui/area.h"

namespace engine {

namespace {
constexpr float inset = 72;   // canvas units: the button's cut corners stay dark
}   // namespace

void Glint::Created() { light = GetNode()->Get<Visual>(); }

void Glint::Animate() {
    Node* button = GetNode()->Parent();
    auto* touchable = button->Get<Touchable>();
    float share = std::fmod(Time::RealNow(), period) / duration;
    light->alpha = share < 1 && (!touchable || touchable->IsInteractable()) ? brightness * std::sin(share * pi) : 0;
    float reach = std::max(button->Get<Area>()->Size().x / 2 - inset, 0.0f);
    GetNode()->Get<Area>()->SetShift({Mix(-reach, reach, std::min(share, 1.0f)), 0});
}

COMPONENT(Glint)

}   // namespace engine
