/*
 * Edits a UTF-8 string at a byte caret and keeps the visuals in step. While typing, Update takes
 * the frame's key events, HandleKey applies them to the value, caret or composition, and
 * UpdateVisuals shows the result. BeginTyping and EndTyping switch the window's text input, and at
 * most one field should hold it. The caret has to stay on a character boundary within the value,
 * which the stepping helpers and Insert rely on.
 */
#include "platform/ui/input_field.h"

#include "platform/base/normalize.h"
#include "platform/base/utf8.h"
#include "platform/graphics/text.h"
#include "platform/input/window_events.h"
#include "platform/scene/scene.h"
#include "platform/ui/layout.h"

namespace engine {

namespace {

constexpr float blinkTime = 0.5f;   // s, each of the on and off phases

size_t CharacterCount(std::string_view text) {
    // Counts the bytes that start a character: "é" has two bytes, one of them a continuation, so
    // it counts as 1.
    return text.size() - static_cast<size_t>(std::ranges::count_if(text, IsUtf8Continuation));
}

size_t PreviousCharacter(std::string_view text, size_t offset) {
    while (offset > 0 && IsUtf8Continuation(text[--offset])) continue;
    return offset;
}

size_t NextCharacter(std::string_view text, size_t offset) {
    if (offset < text.size()) ++offset;
    while (offset < text.size() && IsUtf8Continuation(text[offset])) ++offset;
    return offset;
}

// The next field that a tap could reach, so none below a popup; after the last one the first. Null if there is none.
InputField* NextField(InputField* current) {
    std::vector<InputField*> fields = Scene::FindAll<InputField>();
    // Puts the current field first, so a plain forward search wraps around: from B, the fields A,
    // B, C become B, C, A.
    std::ranges::rotate(fields, std::ranges::find(fields, current));
    auto next = std::ranges::find_if(fields, [current](InputField* field) {
        Node* node = field->GetNode();
        return field != current &&
               Touch::TouchableAt(node->ToWorld(node->Get<Layout>()->LocalRect().Center())) == field;
    });
    return next == fields.end() ? nullptr : *next;
}

}   // namespace

void InputField::OnCreate() { UpdateVisuals(); }

void InputField::Set(std::string newValue) {
    value = std::move(newValue);
    // The old caret could lie beyond a shorter value, and UpdateVisuals would then make
    // std::string::insert throw.
    caret = value.size();
    composition.clear();
    UpdateVisuals();
}

// Typing

void InputField::BeginTyping() {
    if (typing || !IsActiveAndEnabled() || !AcceptsInput()) return;
    // The window has one text input, which a field that ended later would switch off again.
    for (InputField* field : Scene::FindAll<InputField>()) field->EndTyping();
    typing = true;
    caret = value.size();
    const Rect& rect = GetNode()->Get<Layout>()->LocalRect();
    WindowEvents::BeginTyping({GetNode()->ToWorld(rect.min), GetNode()->ToWorld(rect.max)});
    UpdateVisuals();
    InvokeCallback(onBeginTyping);
}

void InputField::EndTyping() {
    if (!typing) return;
    // Cleared before the callback, so that an EndTyping call from inside it returns at once.
    typing = false;
    composition.clear();
    WindowEvents::EndTyping();
    UpdateVisuals();
    InvokeCallback(onEndTyping, value);
}

void InputField::OnDisable() {
    Touchable::OnDisable();
    EndTyping();
}

void InputField::OnInteractableChange() {
    if (!IsInteractable()) EndTyping();
}

void InputField::OnTouchEnd(const Finger& finger) {
    if (IsUnder(finger)) BeginTyping();
}

void InputField::Update() {
    if (!typing) return;
    // Touches come first: when one elsewhere ends typing, this frame's keys are neither applied
    // nor consumed here.
    for (const Finger& finger : Touch::Fingers()) {
        // A finger that was pressed and released within this frame has no owner any more.
        if (finger.isNew && finger.owner != this && !(finger.isReleased && IsUnder(finger))) return EndTyping();
    }
    std::vector<KeyEvent> events = Keys::Events();
    Keys::Consume();   // so that the back key doesn't also close the screen
    std::string previous = value;
    for (const KeyEvent& event : events) {
        // An earlier event may have ended typing or moved it to another field; the rest are then
        // dropped.
        if (typing) HandleKey(event);
    }
    // Compares whole values, so several keys in one frame give one call, and edits that cancel out
    // give none.
    if (value != previous) InvokeCallback(onChange, value);
    UpdateCaret();
}

void InputField::HandleKey(const KeyEvent& event) {
    // Restarts the blink in its visible phase, so the caret shows while keys arrive.
    lastKeyTime = Time::RealNow();
    switch (event.key) {
        case Key::Back: return EndTyping();
        case Key::Enter:
            if (multiline) {
                Insert("\n");
                break;
            }
            EndTyping();
            InvokeCallback(onSubmit);
            return;
        case Key::Tab:
            // The next field's BeginTyping ends typing here. If there is no other reachable field,
            // typing goes on in this one.
            if (InputField* next = NextField(this)) next->BeginTyping();
            break;
        case Key::Backspace: {
            // With the caret at 0, `from` is 0 too and nothing is erased; Delete at the end of the
            // value works out the same way.
            size_t from = PreviousCharacter(value, caret);
            value.erase(from, caret - from);
            caret = from;
            break;
        }
        case Key::Delete: value.erase(caret, NextCharacter(value, caret) - caret); break;
        case Key::Left: caret = PreviousCharacter(value, caret); break;
        case Key::Right: caret = NextCharacter(value, caret); break;
        case Key::Home: caret = 0; break;
        case Key::End: caret = value.size(); break;
        case Key::Paste: Insert(WindowEvents::Clipboard()); break;
        case Key::Up:
        case Key::Down: break;
        case Key::Count:
            // Composing text replaces the previous composition and stays out of the value;
            // committed text clears it and is inserted.
            composition = event.isComposing ? event.text : "";
            if (!event.isComposing) Insert(event.text);
            break;
    }
    UpdateVisuals();
}

// Inserts at the caret up to maxLength, skipping control characters. The text before the caret is normalised with it,
// because some keyboards send an accent after its letter.
void InputField::Insert(std::string_view typed) {
    std::string head = value.substr(0, caret), tail = value.substr(caret);
    for (char byte : typed) {
        // char may be signed; as unsigned, the bytes of multi-byte characters are 128 or more and
        // pass the last test.
        auto code = static_cast<unsigned char>(byte);
        bool isAllowed = digitsOnly     ? code >= '0' && code <= '9'
                         : byte == '\n' ? multiline
                                        : code >= ' ' && code != 127;
        if (isAllowed) head += byte;
    }
    head = NormalizeText(head);
    if (maxLength > 0) {
        // The tail is kept whole and the head gets the remaining room: with maxLength 5 and a tail
        // of 2 characters, it keeps its first 3. This runs after normalising, which can change the
        // count.
        size_t end = 0;
        for (size_t count = CharacterCount(tail); count < static_cast<size_t>(maxLength); ++count)
            end = NextCharacter(head, end);
        head.resize(end);
    }
    caret = head.size();
    value = head + tail;
}

// Visuals

std::string InputField::Displayed(std::string_view part) const {
    if (!password) return std::string(part);
    std::string dots;
    for (size_t count = CharacterCount(part); count > 0; --count) dots += "•";
    return dots;
}

void InputField::UpdateVisuals() {
    if (focusHighlight) focusHighlight->SetActive(typing);
    if (hint) hint->SetActive(value.empty() && composition.empty());
    // The composition is spliced into a copy, so the value itself stays unchanged.
    if (text) text->text = Displayed(std::string(value).insert(caret, composition));
    UpdateCaret();
}

void InputField::UpdateCaret() {
    // With a cycle of 1 s, the caret shows 0.3 s after a key and is hidden at 0.7 s.
    if (caretNode) caretNode->SetActive(typing && std::fmod(Time::RealNow() - lastKeyTime, 2 * blinkTime) < blinkTime);
    if (!text) return;
    Layout* layout = text->GetNode()->Get<Layout>();
    Node* viewport = text->GetNode()->Parent();
    Layout* viewportLayout = viewport ? viewport->Get<Layout>() : nullptr;
    if (!layout || !viewportLayout) return;
    // The text may just have changed, and the rect used below has to match it.
    layout->UpdateLayout();
    // The offset is into the displayed text, which differs from the value for passwords: "é" takes
    // 2 bytes, its dot 3.
    Vec2 position = text->GetTextLayout().CaretAt(Displayed(value.substr(0, caret) + composition).size());
    // Scroll the text to keep the caret inside the viewport.
    float descent = text->GetTextLayout().FontSize() * 0.3f;
    // A caret at x 310 in a viewport 300 wide overflows by 14 with the margin of 4, so a
    // single-line text moves left by 14. Positions below the top have negative y, hence the
    // subtraction.
    Vec2 overflow = Vec2{position.x + 4, descent - position.y} - viewportLayout->Size();
    Vec2 scroll = multiline ? Vec2{0, std::max(overflow.y, 0.0f)} : Vec2{-std::max(overflow.x, 0.0f), 0};
    layout->SetOffset(typing ? scroll : Vec2{});
    if (caretNode) {
        Vec2 corner{layout->LocalRect().min.x, layout->LocalRect().max.y};
        Vec2 center = corner + position + Vec2{2, text->GetTextLayout().FontSize() * 0.36f};   // half the cap height
        // A world position works whatever node the caret is parented to.
        caretNode->SetWorldPosition(text->GetNode()->ToWorld(center));
    }
}

COMPONENT(InputField)

}   // namespace engine
