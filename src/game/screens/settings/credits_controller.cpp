/*
 * Counts how long the view has been at rest and, after pauseTime, moves it a little each frame
 * until the end, where StartAgain returns it to the top.
 */
#include "game/screens/settings/credits_controller.h"

#include "game/ui/screen_preview.h"

constexpr float pauseTime = 2.5f;   // s
constexpr float scrollSpeed = 50;   // canvas units/s

void CreditsController::Update() {
    restTime = view->IsMoving() ? 0 : restTime + Time::Delta();
    if (restTime < pauseTime) return;
    if (view->Offset() >= view->MaxOffset()) {
        StartCoroutine(StartAgain());
        return;
    }
    view->ScrollTo(view->Offset() + scrollSpeed * Time::Delta(), ScrollView::ScrollMode::Instant);
    // The last lines get a full pause too, before the next check starts the fade.
    if (view->Offset() >= view->MaxOffset()) restTime = 0;
}

Coroutine CreditsController::StartAgain() {
    // Keeps Update from starting this coroutine again during the wait, which is shorter than
    // pauseTime.
    restTime = 0;
    FadeTo(fader, 0, 0.1f);
    co_await Seconds(0.5f);
    view->ScrollTo(0, ScrollView::ScrollMode::Instant);
    restTime = 0;
    FadeTo(fader, 1, 0.2f);
}

COMPONENT(CreditsController)

SCREEN_PREVIEW(.name = "credits", .open = PreviewPopup<CreditsController>)
