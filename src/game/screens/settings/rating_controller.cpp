/*
 * Takes one choice of stars, lights them and swaps the question for a thank-you panel. Any choice,
 * high or low, also stops the prompt from coming back. OnEnable resets the stars, the panels and
 * the flag, so the popup can be shown again.
 */
#include "game/screens/settings/rating_controller.h"

#include "game/data/game_data.h"
#include "game/services/device/api_utils.h"
#include "game/ui/screen_preview.h"
#include "game/ui/ui_tweens.h"
#include "platform/ui/fading_group.h"

void RatingController::OnEnable() {
    DismissiblePopup::OnEnable();
    selected = false;
    for (size_t star = 0; star < listSelectRate->ChildCount(); ++star) {
        listSelectRate->Child(star)->Child(size_t{0})->SetActive(false);
    }
    ratingPanel->SetActive(true);
    thankPanel->SetActive(false);
}

void RatingController::ChoiceRate(int numberStar) {
    // A second tap during the half second before the panels swap would light more stars and start
    // the coroutine twice.
    if (selected) return;
    selected = true;
    constexpr int never = 1000;   // beyond the last level, so the prompt never returns
    Save().SetGetLevelShowRating(never);
    // A choice of 3 lights children 0, 1 and 2. The number must not be negative or exceed the
    // number of children.
    for (size_t star = 0; star < static_cast<size_t>(numberStar); ++star) {
        Node* lit = listSelectRate->Child(star)->Child(size_t{0});
        lit->SetActive(true);
        Pop(lit, 1.5f, 0.3f, {.realTime = true});
    }
    StartCoroutine(ShowPopupThank());
    if (numberStar > 4) APIUtils::RateApp();
}

// Uses real time, because the battle behind it is paused.
Coroutine RatingController::ShowPopupThank() {
    co_await RealSeconds(0.5f);
    ratingPanel->SetActive(false);
    thankPanel->SetActive(true);
    FadeInGroup(thankPanel->Child("Frame")->GetOrAdd<FadingGroup>());   // the backdrop stays dim
}

COMPONENT(RatingController)

SCREEN_PREVIEW(.name = "rating", .open = PreviewPopup<RatingController>)
