#include "game/screens/settings/credits_controller.h"

#include "game/ui/screen_preview.h"

constexpr float pauseTime = 2.5f;   // s
constexpr float scrollSpeed = 50;   // canvas units/s

void CreditsController::Update() {
    restTime = view->IsMoving() ? 0 : restTime + Time::Delta();
    if (restTime < pauseTime) return;
    if (view->Offset() >= view->MaxOffset()) return view->ScrollTo(0);
    view->ScrollTo(view->Offset() + scrollSpeed * Time::Delta(), ScrollView::ScrollMode::Instant);
    if (view->Offset() >= view->MaxOffset()) restTime = 0;
}

bool CreditsController::OnBack() {
    Close();
    return true;
}

COMPONENT(CreditsController)

SCREEN_PREVIEW(.name = "credits", .open = PreviewPopup<CreditsController>)
