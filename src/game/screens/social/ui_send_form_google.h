#pragma once

#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"

// The support message form. Until there is a web form to post to, it opens the device's mail app.
class UISendFormGoogle : public Component {
public:
    void SendReport();

    void OnCreate() override;

private:
    InputField* txtContent = nullptr;
    Button* btnSend = nullptr;   // disabled while the message is empty
    METHODS(SendReport)
    PROPERTIES(Component, txtContent, btnSend)
};
