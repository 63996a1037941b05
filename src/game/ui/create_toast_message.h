#pragma once

#include "game/core/singleton.h"

// Shows one short message at a time, which disappears by itself.
class CreateToastMessage : public CreateInstance<CreateToastMessage> {
public:
    void ShowMessage(const std::string& message, float dTime);   // s
    void Close();
};
