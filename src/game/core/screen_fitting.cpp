#include "game/core/screen_fitting.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/area.h"

void NotchFix::Created() {
    constexpr float longest = 37.0f / 18;   // height by width of screens without a notch
    constexpr float strip = 0.031f;         // share of the height
    Vec2 screen = Camera::CanvasSize();
    Area* area = GetNode()->Get<Area>();
    if (area && screen.y / screen.x > longest) area->top = screen.y * strip;
}
COMPONENT(NotchFix)

void FixCamera::Created() {
    constexpr float wide = 0.7f;   // width by height
    Vec2 screen = Camera::CanvasSize();
    if (screen.x / screen.y < wide) return;
    for (Node* backdrop : Stage::FindTagged("BGImage")) {
        Area* area = backdrop->Get<Area>();
        if (area) area->width = screen.x;
    }
}
COMPONENT(FixCamera)

void AutoSizeForScale::Enabled() {
    arrRectTrans.clear();
    for (Node* node = GetNode(); node; node = node->Parent()) {
        if (Area* area = node->Get<Area>()) arrRectTrans.push_back(area);
    }
}

void AutoSizeForScale::SetScaleContent(float scale) {
    for (Area* area : arrRectTrans) {
        area->width *= scale;
        area->height *= scale;
    }
}
COMPONENT(AutoSizeForScale)
