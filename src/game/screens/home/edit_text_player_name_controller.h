#pragma once

#include "platform/graphics/text.h"
#include "platform/ui/input_field.h"

// The player name input field. Shows its placeholder while there is no name.
class EditTextPlayerNameController : public Component {
public:
    void OnCreate() override;
    void OnEnable() override;

private:
    void SetUserName();
    void LockInput(const std::string& typed);

    InputField* nameInputField = nullptr;   // on the same node
    std::string playerNameDataKeeper;       // the stored name
    PROPERTIES(Component)
};
