#pragma once

#include "platform/graphics/text.h"
#include "platform/ui/input_field.h"

// The field in which players name themselves. Without a name it shows its hint.
class EditTextPlayerNameController : public Component {
public:
    void Created() override;
    void Enabled() override;

private:
    void SetUserName();
    void LockInput(const std::string& typed);

    InputField* nameInputField = nullptr;   // on the same node
    std::string playerNameDataKeeper;       // the stored name
    AUTHORED(Component)
};
