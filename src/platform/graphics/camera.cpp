#include "platform/graphics/camera.h"

#include "platform/base/settings.h"
#include "platform/graphics/window.h"

namespace engine {

namespace {
Vec2 shake;
}

Vec2 Camera::CanvasSize() {
    const Vec2 minSize = GetEngineSettings().canvasSize;
    Vec2 window = Window::Size();
    float scale = std::min(window.x / minSize.x, window.y / minSize.y);
    return window / scale;
}

Vec2 Camera::Size() { return CanvasSize() / canvasUnits; }
Rect Camera::PlayArea() { return {Size() * -0.5f, Size() * 0.5f}; }
void Camera::SetShake(Vec2 offset) { shake = offset; }
Vec2 Camera::Shake() { return shake; }

Vec2 Camera::FromWindow(Vec2 pixels) {
    Vec2 normalized = pixels * Vec2{1 / Window::Size().x, 1 / Window::Size().y};
    return Vec2{normalized.x - 0.5f, 0.5f - normalized.y} * Size();
}

Vec2 Camera::ToWindow(Vec2 position) {
    Vec2 normalized = position * Vec2{1 / Size().x, 1 / Size().y};
    return Vec2{normalized.x + 0.5f, 0.5f - normalized.y} * Window::Size();
}

}   // namespace engine
