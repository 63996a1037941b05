#include "platform/ui/toast.h"

#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"

namespace engine {

namespace {
constexpr float slideTime = 0.2f;
constexpr float slideDistance = 48;
}   // namespace

Coroutine Toast::Show() {
    auto* group = GetNode()->GetOrAdd<FadingGroup>();
    auto slide = [](Toast* self, FadingGroup* group, float from, float to) {
        return TweenValue(self, from, to, slideTime,
                          [self, group](float t) {
                              group->alpha = 1 - t;
                              if (Layout* layout = self->GetNode()->Get<Layout>())
                                  layout->SetOffset({0, t * slideDistance});
                          },
                          {.realTime = true});
    };
    group->alpha = 0;
    isLeaving = false;
    co_await slide(this, group, 1, 0);
    double end = Time::RealNow() + duration;
    co_await Until{[this, end] { return isLeaving || Time::RealNow() >= end; }};
    isLeaving = true;
    co_await slide(this, group, 0, 1);
    if (destroyWhenDone) GetNode()->Destroy();
    else GetNode()->SetActive(false);
}

COMPONENT(Toast)

}   // namespace engine
