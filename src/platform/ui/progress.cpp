#include "platform/ui/progress.h"

#include "platform/ui/area.h"

namespace engine {

void Progress::Set(float value) {
    share = std::clamp(value, 0.0f, 1.0f);
    Lay();
}

Tween Progress::MoveTo(float value, float seconds) {
    return Change(GetNode(), share, value, seconds, [this](float current) { Set(current); },
                  {.ease = Ease::OutCubic, .realTime = true});
}

void Progress::Lay() {
    Area* layout = fill ? fill->Get<Area>() : nullptr;
    Area* track = GetNode()->Get<Area>();
    if (!layout || !track) return;
    fill->SetActive(share > 0);
    layout->width = std::max((track->Size().x - 2 * inset) * share, least);
}

COMPONENT(Progress)

}   // namespace engine
