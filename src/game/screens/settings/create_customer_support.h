#pragma once

#include "game/core/singleton.h"

// Opens and closes the customer support panel.
class CreateCustomerSupport : public CreateInstance<CreateCustomerSupport> {
public:
    void Init();   // recreates the panel if it is open
    void CloseBoard();
};
