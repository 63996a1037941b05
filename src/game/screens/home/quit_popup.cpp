#include "game/screens/home/quit_popup.h"

#include "game/ui/screen_preview.h"
#include "platform/app/application.h"

void QuitPopup::Yes() { Application::Quit(); }

COMPONENT(QuitPopup)

SCREEN_PREVIEW(.name = "quit", .open = PreviewPopup<QuitPopup>)
