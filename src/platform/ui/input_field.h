#pragma once

#include "platform/graphics/text.h"
#include "platform/input/keys.h"
#include "platform/input/touch.h"

namespace engine {

// UTF-8 text field. A tap starts typing; Enter, the back key or a touch elsewhere ends it. Typed text is
// normalised (see NormalizeText).
class InputField : public Touchable {
public:
    int maxLength = 0;   // in characters; 0: unlimited
    bool digitsOnly = false;
    bool password = false;    // shows a dot for each character
    bool multiline = false;   // Enter inserts a line break
    std::function<void()> onBeginTyping;
    std::function<void(const std::string&)> onChange;
    std::function<void(const std::string&)> onEndTyping;
    std::function<void()> onSubmit;   // on Enter, after onEndTyping

    const std::string& Value() const { return value; }
    void Set(std::string text);   // doesn't call onChange

    bool IsTyping() const { return typing; }
    void BeginTyping();
    void EndTyping();

    void OnCreate() override;
    void OnDisable() override;
    void OnQuit() override { EndTyping(); }
    void Update() override;
    void OnTouchEnd(const Finger& finger) override;
    float MinTouchSize() const override { return 88; }

protected:
    void OnInteractableChange() override;

private:
    void HandleKey(const KeyEvent& event);
    void Insert(std::string_view typed);
    std::string Displayed(std::string_view part) const;
    void UpdateVisuals();
    void UpdateCaret();

    std::string value, composition;
    size_t caret = 0;   // byte offset into value
    bool typing = false;
    double lastKeyTime = 0;   // real time; restarts the caret's blinking

    Text* text = nullptr;
    Optional<Node*> hint;   // placeholder, shown while empty
    Optional<Node*> caretNode;
    Optional<Node*> focusHighlight;   // shown while typing
    PROPERTIES(Touchable, maxLength, digitsOnly, password, multiline, text, hint, caretNode, focusHighlight)
};

}   // namespace engine
