#pragma once

#include "platform/input/keys.h"
#include "platform/input/touch.h"

namespace engine {

class Text;

// UTF-8 text field. A tap starts typing; Enter, the back key or a touch elsewhere ends it.
class InputField : public Touchable {
public:
    int limit = 0;   // in characters; 0: unlimited
    bool digits = false;
    bool lines = false;   // Enter inserts a line break
    std::function<void(const std::string&)> changed;
    std::function<void(const std::string&)> ended;
    std::function<void()> entered;   // on Enter, after onEndTyping

    const std::string& Value() const { return value; }
    void Set(std::string text);   // doesn't call onChange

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
    void TakeStroke(const Stroke& event);
    void Insert(std::string_view typed);
    void Show();
    void PlaceCaret();

    std::string value, draft;
    size_t caret = 0;   // byte offset into value
    bool typing = false;
    float movedAt = 0;   // real time; restarts the caret's blinking

    Text* text = nullptr;
    Node* hint = nullptr;   // placeholder, shown while empty
    Node* caretNode = nullptr;
    Node* lit = nullptr;   // shown while typing
    AUTHORED(Touchable, limit, digits, lines, text, hint, caretNode, lit)
};

}   // namespace engine
