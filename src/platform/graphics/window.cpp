#include "platform/graphics/window.h"

namespace {
Vec2 size{720, 1280};
}

bool Window::Open(const std::string&, int width, int height) {
    Resize(width, height);
    return false;
}
void Window::Close() {}
bool Window::IsOpen() { return false; }
Vec2 Window::Size() { return size; }
void Window::Resize(int width, int height) { size = Vec2(width, height); }
void Window::Present() {}
bool Window::SavePicture(const std::filesystem::path&) { return false; }
