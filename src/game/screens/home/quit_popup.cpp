#include "game/screens/home/quit_popup.h"

#include "platform/app/application.h"

void QuitPopup::Yes() { Application::Quit(); }

bool QuitPopup::OnBack() {
    No();
    return true;
}

COMPONENT(QuitPopup)
