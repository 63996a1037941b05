/*
 * Leaves the fade to TweenAlpha and returns its tween to the caller.
 */
#include "platform/ui/fading_group.h"

namespace engine {

Tween FadeTo(FadingGroup* group, float alpha, float seconds) {
    return TweenAlpha(group, alpha, seconds, {.realTime = true});
}

COMPONENT(FadingGroup)

}   // namespace engine
