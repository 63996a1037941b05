#pragma once

#include "game/ui/popup_creator.h"

// Opens and closes the customer support panel.
class CreateCustomerSupport : public PopupCreator<CreateCustomerSupport> {
public:
    void Init() { Open("UI/CustomerSupport/CustomerSupport"); }   // recreates the panel if it is open
};
