#pragma once

#include "game/core/singleton.h"

// Opens and closes the panel through which players reach us.
class CreateCustomerSupport : public CreateInstance<CreateCustomerSupport> {
public:
    void Init();   // anew, if it is open
    void CloseBoard();
};
