#include "platform/ui/fading_group.h"

Tween FadeTo(FadingGroup* group, float alpha, float seconds) {
    return AlphaTo(group, alpha, seconds, {.realTime = true});
}

COMPONENT(FadingGroup)
