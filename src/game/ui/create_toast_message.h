#pragma once

#include "game/ui/popup_creator.h"

enum class ToastKind { Warning, Success, Info };

// Shows one short message at a time, which disappears by itself or on the back key.
class CreateToastMessage : public PopupCreator<CreateToastMessage> {
public:
    // The message is translated if it is a text key or a known sentence. The time is in seconds.
    void ShowMessage(const std::string& message, float dTime, ToastKind kind = ToastKind::Warning);
    void Close();
};
