#pragma once

#include "game/core/ui_localization.h"
#include "game/ui/create_toast_message.h"

// Opens the panel for gift codes. There is none yet, and players are told so.
class CreateGiftCode : public CreateInstance<CreateGiftCode> {
public:
    void Init() {
        CreateToastMessage::Instance().ShowMessage(UILocalization::GetLocalizedValue("lb_comming_soon"), 2.5f);
    }
};
