#include "platform/input/keys.h"

#include <algorithm>
#include <array>
#include <utility>

namespace engine {

namespace {
std::vector<Stroke> pending, events;
std::array<bool, static_cast<size_t>(Key::Count)> down{};
}   // namespace

bool Keys::WasPressed(Key key) {
    return std::any_of(events.begin(), events.end(), [&](const Stroke& event) { return event.key == key; });
}

bool Keys::IsDown(Key key) { return down[static_cast<size_t>(key)]; }
const std::vector<Stroke>& Keys::Strokes() { return events; }
void Keys::UseUp() { events.clear(); }

void Keys::Press(Key key) {
    down[static_cast<size_t>(key)] = true;
    pending.push_back({key});
}

void Keys::Lift(Key key) { down[static_cast<size_t>(key)] = false; }
void Keys::Type(std::string text) { pending.push_back({Key::Count, std::move(text)}); }
void Keys::Draft(std::string text) { pending.push_back({Key::Count, std::move(text), true}); }
void Keys::Advance() { events = std::exchange(pending, {}); }

}   // namespace engine
