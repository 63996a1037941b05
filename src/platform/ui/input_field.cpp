#include "platform/ui/input_field.h"

#include "platform/graphics/text.h"
#include "platform/input/window_events.h"
#include "platform/ui/area.h"

namespace engine {

namespace {

constexpr float blinkTime = 0.5f;   // s, each of the on and off phases

bool BeginsCharacter(char byte) { return (byte & 0xc0) != 0x80; }

size_t CharacterCount(std::string_view text) {
    return static_cast<size_t>(std::count_if(text.begin(), text.end(), BeginsCharacter));
}

size_t PreviousCharacter(std::string_view text, size_t offset) {
    while (offset > 0 && !BeginsCharacter(text[--offset])) continue;
    return offset;
}

size_t NextCharacter(std::string_view text, size_t offset) {
    if (offset < text.size()) ++offset;
    while (offset < text.size() && !BeginsCharacter(text[offset])) ++offset;
    return offset;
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
    const Box& rect = GetNode()->Get<Area>()->Room();
    WindowEvents::BeginTyping({GetNode()->ToWorld(rect.min), GetNode()->ToWorld(rect.max)});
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
    std::vector<Stroke> events = Keys::Strokes();
    Keys::UseUp();   // so that the back key doesn't also close the screen
    std::string previous = value;
    for (const Stroke& event : events) {
        if (typing) TakeStroke(event);
    }
    if (value != previous) Tell(changed, value);
    PlaceCaret();
}

void InputField::TakeStroke(const Stroke& event) {
    movedAt = Time::RealNow();
    switch (event.key) {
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
            size_t from = PreviousCharacter(value, caret);
            value.erase(from, caret - from);
            caret = from;
            break;
        }
        case Key::EraseNext: value.erase(caret, NextCharacter(value, caret) - caret); break;
        case Key::Left: caret = PreviousCharacter(value, caret); break;
        case Key::Right: caret = NextCharacter(value, caret); break;
        case Key::First: caret = 0; break;
        case Key::Last: caret = value.size(); break;
        case Key::Paste: Insert(WindowEvents::Clipboard()); break;
        case Key::Up:
        case Key::Down: break;
        case Key::Count:
            draft = event.isDraft ? event.text : "";
            if (!event.isDraft) Insert(event.text);
            break;
    }
    Show();
}

// Inserts at the caret up to maxLength, skipping control characters.
void InputField::Insert(std::string_view typed) {
    size_t count = CharacterCount(value);
    for (size_t begin = 0, end; begin < typed.size(); begin = end) {
        end = NextCharacter(typed, begin);
        auto first = static_cast<unsigned char>(typed[begin]);
        bool printable = first >= ' ' && first != 127;
        if (typed[begin] == '\n' ? !lines : !printable) continue;
        if (digits && (first < '0' || first > '9')) continue;
        if (limit > 0 && count >= static_cast<size_t>(limit)) return;
        value.insert(caret, typed.substr(begin, end - begin));
        caret += end - begin;
        ++count;
    }
}

// Visuals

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
    if (caretNode) caretNode->SetActive(typing && std::fmod(Time::RealNow() - movedAt, 2 * blinkTime) < blinkTime);
    if (!text) return;
    Area* layout = text->GetNode()->Get<Area>();
    Node* viewport = text->GetNode()->Parent();
    Area* viewportLayout = viewport ? viewport->Get<Area>() : nullptr;
    if (!layout || !viewportLayout) return;
    layout->Lay();
    Vec2 position = text->Layout().CaretAt(caret + draft.size());
    // Scroll the text to keep the caret inside the viewport.
    float overflow = lines ? 0 : std::max(position.x + 4 - viewportLayout->Size().x, 0.0f);
    layout->SetShift({typing ? -overflow : 0, 0});
    if (caretNode) {
        Vec2 corner{layout->Room().min.x, layout->Room().max.y};
        Vec2 center = corner + position + Vec2{2, text->Layout().TypeSize() * 0.36f};   // half the cap height
        caretNode->SetPosition(text->GetNode()->ToWorld(center));
    }
}

COMPONENT(InputField)

}   // namespace engine
