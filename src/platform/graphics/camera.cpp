/*
 * Converts between window pixels and world units, reading the viewport afresh on each call, so a
 * resize needs no extra step here. The shake is stored for others to read and enters no
 * conversion.
 */
#include "platform/graphics/camera.h"

#include "platform/base/settings.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {
Vec2 shake;
}

Vec2 Camera::CanvasSize() {
    const Vec2 minSize = GetEngineSettings().canvasSize;
    Vec2 window = Window::Viewport().Size();
    // The smaller ratio keeps the whole minimum size in view: with 720 x 1280, a 1080 x 2400
    // window gives scale 1.5 and a canvas of 720 x 1600.
    float scale = std::min(window.x / minSize.x, window.y / minSize.y);
    return window / scale;
}

Vec2 Camera::Size() { return CanvasSize() / canvasUnits; }
Rect Camera::PlayArea() { return {Size() * -0.5f, Size() * 0.5f}; }
void Camera::SetShake(Vec2 offset) { shake = offset; }
Vec2 Camera::Shake() { return shake; }

Vec2 Camera::FromWindow(Vec2 pixels) {
    Rect viewport = Window::Viewport();
    Vec2 normalized = (pixels - viewport.min) * Vec2{1 / viewport.Size().x, 1 / viewport.Size().y};
    return Vec2{normalized.x - 0.5f, 0.5f - normalized.y} * Size();
}

Vec2 Camera::ToWindow(Vec2 position) {
    Vec2 normalized = position * Vec2{1 / Size().x, 1 / Size().y};
    Rect viewport = Window::Viewport();
    return viewport.min + Vec2{normalized.x + 0.5f, 0.5f - normalized.y} * viewport.Size();
}

}   // namespace engine
