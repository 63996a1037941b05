#pragma once

#include "game/ui/singleton_layer.h"

// The customer support panel.
class CustomerSupportController : public Component, public AnswersBack {
public:
    void CloseOnClick();
    void SendEmailOnClick();
    bool Back() override;

private:
    CALLED(CloseOnClick, SendEmailOnClick)
    AUTHORED(Component)
};

// The support panel's button that opens the contact form.
class ButtonContactUs : public Component {
public:
    void OnClickContact();

private:
    CALLED(OnClickContact)
    AUTHORED(Component)
};

// The contact form's layer; UISendFormGoogle handles its content.
class PopupContactUs : public SingletonLayer<PopupContactUs> {
public:
    void Close_OnClick();
    bool Back() override;

private:
    CALLED(Close_OnClick)
    AUTHORED(SingletonLayer)
};
