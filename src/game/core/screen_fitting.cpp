#include "game/core/screen_fitting.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/area.h"

void NotchFix::Created() {
    constexpr float maxAspect = 37.0f / 18;   // height / width of the tallest screens without a notch
    constexpr float margin = 0.031f;          // fraction of the height
    Vec2 screen = Camera::CanvasSize();
    Area* layout = GetNode()->Get<Area>();
    if (layout && screen.y / screen.x > maxAspect) layout->top = screen.y * margin;
}
COMPONENT(NotchFix)

void FixCamera::Created() {
    constexpr float tabletAspect = 0.7f;   // width / height
    Vec2 screen = Camera::CanvasSize();
    if (screen.x / screen.y < tabletAspect) return;
    for (Node* backdrop : Stage::FindTagged("BGImage")) {
        Area* layout = backdrop->Get<Area>();
        if (layout) layout->width = screen.x;
    }
}
COMPONENT(FixCamera)

void AutoSizeForScale::Enabled() {
    arrRectTrans.clear();
    for (Node* node = GetNode(); node; node = node->Parent()) {
        if (Area* layout = node->Get<Area>()) arrRectTrans.push_back(layout);
    }
}

void AutoSizeForScale::SetScaleContent(float scale) {
    for (Area* layout : arrRectTrans) {
        layout->width *= scale;
        layout->height *= scale;
    }
}
COMPONENT(AutoSizeForScale)
