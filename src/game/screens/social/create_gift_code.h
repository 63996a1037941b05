#pragma once

#include "game/core/ui_localization.h"
#include "game/ui/create_toast_message.h"

// Opens the gift code panel. Not implemented yet: shows "coming soon".
class CreateGiftCode : public CreateInstance<CreateGiftCode> {
public:
    void Init() { CreateToastMessage::Instance().ShowMessage("lb_comming_soon", 2.5f, ToastKind::Info); }
};
