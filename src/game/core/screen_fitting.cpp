/*
 * Adapts nodes, layouts and the backdrop to the screen's proportions. Three of the components
 * measure the canvas in OnCreate and adjust once, so they don't follow a later change of size.
 * AutoSizeForScale instead gathers layouts when enabled and resizes them on request.
 */
#include "game/core/screen_fitting.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/layout.h"

namespace {

constexpr Vec2 referenceSize{720, 1280};   // canvas units
constexpr float longAspect = 1.7f;

// The longer side over the shorter one.
float ScreenAspect() {
    Vec2 screen = Camera::CanvasSize();
    return std::max(screen.x, screen.y) / std::min(screen.x, screen.y);
}

}   // namespace

float CanvasFollowDevice1::Match() const {
    // With the default limits of 1 and 2, an aspect of 1.75 gives 0.75, while 1.7 or less gives 1.
    // The two limits must differ, or this divides by zero.
    return ScreenAspect() > longAspect ? (ScreenAspect() - MinAspect) / (MaxAspect - MinAspect) : 1;
}

float CanvasFollowDevice1::CameraSize() const {
    if (!IsUseCame || ScreenAspect() <= longAspect) return Camera::Size().y / 2;
    return MinCamSize + Match() * (MinCamSize - MaxCamSize);
}

void CanvasFollowDevice1::OnCreate() {
    Vec2 screen = Camera::CanvasSize();
    // The exponents add up to 1, so a screen of twice the reference size in both directions scales
    // by 2 whatever Match returns.
    float scale = std::pow(screen.x / referenceSize.x, 1 - Match()) * std::pow(screen.y / referenceSize.y, Match());
    GetNode()->SetLocalScale(GetNode()->LocalScale() * scale);
}
COMPONENT(CanvasFollowDevice1)   // dormant

void NotchFix::OnCreate() {
    constexpr float maxAspect = 37.0f / 18;   // height / width of the tallest screens without a notch
    constexpr float margin = 0.031f;          // fraction of the height
    Vec2 screen = Camera::CanvasSize();
    Layout* layout = GetNode()->Get<Layout>();
    // A 1080 x 2400 canvas has a ratio of 2.22, above 2.06, and gets a top of 74.4; 1080 x 1920
    // keeps its own.
    if (layout && screen.y / screen.x > maxAspect) layout->top = screen.y * margin;
}
COMPONENT(NotchFix)

void FixCamera::OnCreate() {
    constexpr float tabletAspect = 0.7f;   // width / height
    Vec2 screen = Camera::CanvasSize();
    // A 3:4 screen (0.75) goes on, and a 9:16 one (0.56) returns.
    if (screen.x / screen.y < tabletAspect) return;
    for (Node* backdrop : Scene::FindTagged("BGImage")) {
        Layout* layout = backdrop->Get<Layout>();
        if (layout) layout->width = screen.x;
    }
}
COMPONENT(FixCamera)   // dormant

void AutoSizeForScale::OnEnable() {
    // Without this, enabling again would list each layout twice and scale it twice per call.
    arrRectTrans.clear();
    for (Node* node = GetNode(); node; node = node->Parent()) {
        if (Layout* layout = node->Get<Layout>()) arrRectTrans.push_back(layout);
    }
}

// Multiplies the current size, so calls add up: 2 followed by 2 makes four times the size.
void AutoSizeForScale::SetScaleContent(float scale) {
    for (Layout* layout : arrRectTrans) {
        layout->width *= scale;
        layout->height *= scale;
    }
}
COMPONENT(AutoSizeForScale)   // dormant
