#pragma once

#include "game/ui/dismissible_popup.h"

// The customer support panel.
class CustomerSupportController : public Component, public BackHandler {
public:
    void CloseOnClick();
    void SendEmailOnClick();
    bool OnBack() override;

private:
    METHODS(CloseOnClick, SendEmailOnClick)
    PROPERTIES(Component)
};

// The support panel's button that opens the contact form.
class ButtonContactUs : public Component {
public:
    void OnClickContact();

private:
    METHODS(OnClickContact)
    PROPERTIES(Component)
};

// The contact form's layer; UISendFormGoogle handles its content.
class PopupContactUs : public DismissiblePopup<PopupContactUs> {
    PROPERTIES(DismissiblePopup)
};
