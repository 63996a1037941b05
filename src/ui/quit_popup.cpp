/*
 * Yes leaves the application, and going back counts as No.
 */
#include "ui/quit_popup.h"

#include "platform/application.h"

void QuitPopup::Yes() { Application::Leave(); }

bool QuitPopup::Back() {
    No();
    return true;
}

COMPONENT(QuitPopup)
