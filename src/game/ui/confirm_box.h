/*
 * Declares a shared question dialog and a shared message dialog, both kept on the stack of
 * BaseBox. Callers take the box from Setup(), which already shows it, and then fill it; the fill
 * calls return the box so that they can be chained. Each fill of the question replaces the texts
 * and callbacks of the one before.
 */
#pragma once

#include "game/ui/base_box.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

// A question with up to two buttons:
//
//     ConfirmBox::Setup()->AddMessageYesNo(title, message, [] { ... });
class ConfirmBox : public BaseBox {
public:
    using Action = std::function<void()>;

    static ConfirmBox* Setup();
    // Strings are shown as given, not localized. The default labels "Yes" and "No" are translated.
    ConfirmBox* AddMessageYesNo(const std::string& titleString, const std::string& messageString = {},
                                Action onYesClick = {}, Action onNoClick = {}, const std::string& yesString = {},
                                const std::string& noString = {}, Action OnCloseBoxAction = {});
    // Leaves one button: the no button and the close button are hidden. The back key still closes
    // the box, and then only OnCloseBoxAction runs.
    ConfirmBox* AddMessageYes(const std::string& titleString, const std::string& messageString = {},
                              Action onYesClick = {}, const std::string& yesString = {}, Action OnCloseBoxAction = {});
    ConfirmBox* AddMessageYesClose(const std::string& titleString, const std::string& messageString = {},
                                   Action onYesClick = {}, const std::string& yesString = {},
                                   Action OnCloseBoxAction = {});
    // `onOKClick` runs once, however the box is closed.
    ConfirmBox* AddMessageOK(const std::string& titleString, const std::string& messageString = {},
                             Action onOKClick = {}, const std::string& okString = {});
    ConfirmBox* ShowCloseButton(bool isShow);
    ConfirmBox* EnableBackground();

    void OnClickYesButton() { Answer(_onYesClick); }
    void OnClickNoButton() { Answer(_onNoClick); }

private:
    // `action` is one of the two callbacks below, taken by reference so that it can be moved out
    // before both are cleared.
    void Answer(Action& action);
    void SetLabel(Button* button, const std::string& text, const char* fallback);

    static inline Ref<ConfirmBox> instance;
    // Either may be empty; its button then only closes the box. Closing without an answer runs
    // neither, and they stay set until the next fill.
    Action _onYesClick, _onNoClick;
    Text *titleMessage = nullptr, *messageLabel = nullptr;
    Button *yesButton = nullptr, *noButton = nullptr, *closeButton = nullptr;
    Node* blackGround = nullptr;
    METHODS(OnClickYesButton, OnClickNoButton)
    PROPERTIES(BaseBox, titleMessage, messageLabel, yesButton, noButton, closeButton, blackGround)
};

// A dialog with a title and a message.
class InfoBox : public BaseBox {
public:
    static InfoBox* Setup();
    using BaseBox::Show;
    // An overload beside the inherited Show(), which Setup() needs and which this name would hide
    // without the using-declaration.
    InfoBox* Show(const std::string& contentLocalize, const std::string& titleLocalize);
    void OnClickOK() { OnClickCloseButton(); }

private:
    static inline Ref<InfoBox> instance;
    Text *contentText = nullptr, *titleText = nullptr;
    METHODS(OnClickOK)
    PROPERTIES(BaseBox, contentText, titleText)
};
