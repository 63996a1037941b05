#pragma once

#include "game/ui/popup_creator.h"

// Opens the popup in which a gift code is entered.
class CreateGiftCode : public PopupCreator<CreateGiftCode> {
public:
    void Init() { Open("UI/GiftCode/GiftCode"); }
};
