#pragma once

#include "platform/input/keys.h"
#include "platform/input/touch.h"

namespace engine {

class Text;

// Takes what is typed while it has been tapped, letters of every language, until Enter, the back key or a touch beside
// it.
class InputField : public Touchable {
public:
    int limit = 0;         // characters; 0: none
    bool digits = false;   // takes nothing else
    bool lines = false;    // several: Enter begins a new one
    std::function<void(const std::string&)> changed;
    std::function<void(const std::string&)> ended;   // typing is over
    std::function<void()> entered;                   // by Enter, after that

    const std::string& Value() const { return value; }
    void Set(std::string text);   // tells nobody

    bool IsTyping() const { return typing; }
    void Begin();
    void End();

    void Created() override;
    void Disabled() override;
    void Frame() override;
    void Lifted(const Finger& finger) override;
    float LeastReach() const override { return 88; }

protected:
    void InteractableChanged() override;

private:
    void TakeStroke(const Stroke& stroke);
    void Insert(std::string_view typed);
    void Show();
    void PlaceCaret();

    std::string value, draft;
    size_t caret = 0;   // byte of the value
    bool typing = false;
    float movedAt = 0;   // real time; the caret blinks from then on

    Text* text = nullptr;
    Node* hint = nullptr;   // shown while it is empty
    Node* caretNode = nullptr;
    Node* lit = nullptr;   // shown while typing
    AUTHORED(Touchable, limit, digits, lines, text, hint, caretNode, lit)
};

}   // namespace engine
