#include "game/screens/home/quit_popup.h"

#include "platform/app/application.h"

void QuitPopup::Yes() { Application::Leave(); }

bool QuitPopup::Back() {
    No();
    return true;
}

COMPONENT(QuitPopup)
