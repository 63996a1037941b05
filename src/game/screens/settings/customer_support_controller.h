#pragma once

#include "game/ui/singleton_layer.h"

// The panel through which players reach us.
class CustomerSupportController : public Component, public AnswersBack {
public:
    void CloseOnClick();
    void SendEmailOnClick();
    bool Back() override;

private:
    CALLED(CloseOnClick, SendEmailOnClick)
    AUTHORED(Component)
};

// Leads from there to the form.
class ButtonContactUs : public Component {
public:
    void OnClickContact();

private:
    CALLED(OnClickContact)
    AUTHORED(Component)
};

// The layer of the form; what is written in it is the business of UISendFormGoogle.
class PopupContactUs : public SingletonLayer<PopupContactUs> {
public:
    void Close_OnClick();
    bool Back() override;

private:
    CALLED(Close_OnClick)
    AUTHORED(SingletonLayer)
};
