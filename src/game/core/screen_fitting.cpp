#include "game/core/screen_fitting.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/layout.h"

void NotchFix::OnCreate() {
    constexpr float maxAspect = 37.0f / 18;   // height / width of the tallest screens without a notch
    constexpr float margin = 0.031f;          // fraction of the height
    Vec2 screen = Camera::CanvasSize();
    Layout* layout = GetNode()->Get<Layout>();
    if (layout && screen.y / screen.x > maxAspect) layout->top = screen.y * margin;
}
COMPONENT(NotchFix)

void FixCamera::OnCreate() {
    constexpr float tabletAspect = 0.7f;   // width / height
    Vec2 screen = Camera::CanvasSize();
    if (screen.x / screen.y < tabletAspect) return;
    for (Node* backdrop : Scene::FindTagged("BGImage")) {
        Layout* layout = backdrop->Get<Layout>();
        if (layout) layout->width = screen.x;
    }
}
COMPONENT(FixCamera)

void AutoSizeForScale::OnEnable() {
    arrRectTrans.clear();
    for (Node* node = GetNode(); node; node = node->Parent()) {
        if (Layout* layout = node->Get<Layout>()) arrRectTrans.push_back(layout);
    }
}

void AutoSizeForScale::SetScaleContent(float scale) {
    for (Layout* layout : arrRectTrans) {
        layout->width *= scale;
        layout->height *= scale;
    }
}
COMPONENT(AutoSizeForScale)
