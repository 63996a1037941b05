#pragma once

#include "platform/scene/tween.h"
#include "platform/ui/fading_group.h"

// Sets the node's scale and lets it spring back to 1.
inline Tween Pop(Node* node, Vec2 fromScale, float seconds, TweenOptions options = {}) {
    node->SetLocalScale(fromScale);
    options.ease = Ease::OutBack;
    return TweenLocalScale(node, 1, seconds, std::move(options));
}

inline Tween Pop(Node* node, float fromScale, float seconds, TweenOptions options = {}) {
    return Pop(node, Vec2{fromScale, fromScale}, seconds, std::move(options));
}

// From fully transparent, in real time.
inline Tween FadeInGroup(FadingGroup* group, float seconds = 0.2f) {
    group->alpha = 0;
    return FadeTo(group, 1, seconds);
}
