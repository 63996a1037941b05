#pragma once

#include "game/core/singleton.h"

// One short message at a time, which goes by itself.
class CreateToastMessage : public CreateInstance<CreateToastMessage> {
public:
    void ShowMessage(const std::string& message, float dTime);   // s
    void Close();
};
