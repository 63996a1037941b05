#include "platform/input/keys.h"

#include <algorithm>
#include <array>
#include <utility>

namespace engine {

namespace {
std::vector<Stroke> coming, strokes;
std::array<bool, static_cast<size_t>(Key::Count)> down{};
}   // namespace

bool Keys::WasPressed(Key key) {
    return std::any_of(strokes.begin(), strokes.end(), [&](const Stroke& stroke) { return stroke.key == key; });
}

bool Keys::IsDown(Key key) { return down[static_cast<size_t>(key)]; }
const std::vector<Stroke>& Keys::Strokes() { return strokes; }
void Keys::UseUp() { strokes.clear(); }

void Keys::Press(Key key) {
    down[static_cast<size_t>(key)] = true;
    coming.push_back({key});
}

void Keys::Lift(Key key) { down[static_cast<size_t>(key)] = false; }
void Keys::Type(std::string text) { coming.push_back({Key::Count, std::move(text)}); }
void Keys::Draft(std::string text) { coming.push_back({Key::Count, std::move(text), true}); }
void Keys::Advance() { strokes = std::exchange(coming, {}); }

}   // namespace engine
