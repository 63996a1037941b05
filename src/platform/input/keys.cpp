/*
 * Buffers keyboard input between frames: Press, Type and Compose add to the pending list, and
 * BeginFrame makes it the current one, so a frame's events don't grow while they are handled.
 */
#include "platform/input/keys.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {
std::vector<KeyEvent> pending, events;
}   // namespace

bool Keys::WasPressed(Key key) {
    return std::any_of(events.begin(), events.end(), [&](const KeyEvent& event) { return event.key == key; });
}

const std::vector<KeyEvent>& Keys::Events() { return events; }
void Keys::Consume() { events.clear(); }

void Keys::Press(Key key, bool isRepeat) {
    if (isRepeat && (key == Key::Back || key == Key::Enter)) return;   // only editing keys repeat
    pending.push_back({key});
}

// Key::Count marks text, so WasPressed with a real key ignores it.
void Keys::Type(std::string text) { pending.push_back({Key::Count, std::move(text)}); }
void Keys::Compose(std::string text) { pending.push_back({Key::Count, std::move(text), true}); }
// Events left over from the previous frame are dropped.
void Keys::BeginFrame() { events = std::exchange(pending, {}); }

}   // namespace engine
