#pragma once

#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"

// A message to our support. Until there is a form on the web that takes it, it is handed to the phone's mail.
class UISendFormGoogle : public Component {
public:
    void SendReport();

    void Created() override;

private:
    InputField* txtContent = nullptr;
    Button* btnSend = nullptr;   // off while nothing is written
    CALLED(SendReport)
    AUTHORED(Component, txtContent, btnSend)
};
