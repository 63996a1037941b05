#include "platform/ui/input_field.h"

#include "platform/graphics/text.h"
#include "platform/input/window_events.h"
#include "platform/ui/area.h"

namespace engine {

namespace {

constexpr float blink = 0.5f;   // s, on and off

bool BeginsCharacter(char byte) { return (byte & 0xc0) != 0x80; }

size_t CharacterCount(std::string_view text) {
    return static_cast<size_t>(std::count_if(text.begin(), text.end(), BeginsCharacter));
}

size_t Before(std::string_view text, size_t place) {
    while (place > 0 && !BeginsCharacter(text[--place])) continue;
    return place;
}

size_t After(std::string_view text, size_t place) {
    if (place < text.size()) ++place;
    while (place < text.size() && !BeginsCharacter(text[place])) ++place;
    return place;
}

}   // namespace

void InputField::Created() { Show(); }

void InputField::Set(std::string newValue) {
    value = std::move(newValue);
    caret = value.size();
    draft.clear();
    Show();
}

// Typing

void InputField::Begin() {
    if (typing || !IsLive() || !TakesPresses()) return;
    typing = true;
    caret = value.size();
    const Box& room = GetNode()->Get<Area>()->Room();
    WindowEvents::BeginTyping({GetNode()->ToWorld(room.min), GetNode()->ToWorld(room.max)});
    Show();
}

void InputField::End() {
    if (!typing) return;
    typing = false;
    draft.clear();
    WindowEvents::EndTyping();
    Show();
    Tell(ended, value);
}

void InputField::Disabled() {
    Touchable::Disabled();
    End();
}

void InputField::InteractableChanged() {
    if (!IsInteractable()) End();
}

void InputField::Lifted(const Finger& finger) {
    if (IsUnder(finger)) Begin();
}

void InputField::Frame() {
    if (!typing) return;
    for (const Finger& finger : Touch::Fingers()) {
        if (finger.isNew && finger.holder != this) return End();
    }
    std::vector<Stroke> strokes = Keys::Strokes();
    Keys::UseUp();   // the back key ends the typing and leaves the screen as it is
    std::string before = value;
    for (const Stroke& stroke : strokes) {
        if (typing) TakeStroke(stroke);
    }
    if (value != before) Tell(changed, value);
    PlaceCaret();
}

void InputField::TakeStroke(const Stroke& stroke) {
    movedAt = Time::RealNow();
    switch (stroke.key) {
        case Key::Back: return End();
        case Key::Enter:
            if (lines) {
                Insert("\n");
                break;
            }
            End();
            Tell(entered);
            return;
        case Key::Erase: {
            size_t from = Before(value, caret);
            value.erase(from, caret - from);
            caret = from;
            break;
        }
        case Key::EraseNext: value.erase(caret, After(value, caret) - caret); break;
        case Key::Left: caret = Before(value, caret); break;
        case Key::Right: caret = After(value, caret); break;
        case Key::First: caret = 0; break;
        case Key::Last: caret = value.size(); break;
        case Key::Paste: Insert(WindowEvents::Clipboard()); break;
        case Key::Up:
        case Key::Down: break;
        case Key::Count:
            draft = stroke.isDraft ? stroke.text : "";
            if (!stroke.isDraft) Insert(stroke.text);
            break;
    }
    Show();
}

// As much as there is room for; nothing that can't be seen.
void InputField::Insert(std::string_view typed) {
    size_t count = CharacterCount(value);
    for (size_t begin = 0, end; begin < typed.size(); begin = end) {
        end = After(typed, begin);
        auto first = static_cast<unsigned char>(typed[begin]);
        bool seen = first >= ' ' && first != 127;
        if (typed[begin] == '\n' ? !lines : !seen) continue;
        if (digits && (first < '0' || first > '9')) continue;
        if (limit > 0 && count >= static_cast<size_t>(limit)) return;
        value.insert(caret, typed.substr(begin, end - begin));
        caret += end - begin;
        ++count;
    }
}

// What is seen

void InputField::Show() {
    if (lit) lit->SetActive(typing);
    if (hint) hint->SetActive(value.empty() && draft.empty());
    if (text) {
        text->text = value;
        text->text.insert(caret, draft);
    }
    PlaceCaret();
}

void InputField::PlaceCaret() {
    if (caretNode) caretNode->SetActive(typing && std::fmod(Time::RealNow() - movedAt, 2 * blink) < blink);
    if (!text) return;
    Area* area = text->GetNode()->Get<Area>();
    Node* window = text->GetNode()->Parent();
    Area* around = window ? window->Get<Area>() : nullptr;
    if (!area || !around) return;
    area->Lay();
    Vec2 place = text->Layout().CaretAt(caret + draft.size());
    // The text moves aside so far that the caret stays in its window.
    float beyond = lines ? 0 : std::max(place.x + 4 - around->Size().x, 0.0f);
    area->SetShift({typing ? -beyond : 0, 0});
    if (caretNode) {
        Vec2 corner{area->Room().min.x, area->Room().max.y};
        Vec2 middle = corner + place + Vec2{2, text->Layout().TypeSize() * 0.36f};   // of capitals
        caretNode->SetPosition(text->GetNode()->ToWorld(middle));
    }
}

COMPONENT(InputField)

}   // namespace engine
