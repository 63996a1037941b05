#include "game/screens/settings/rating_controller.h"

#include "game/data/game_data.h"
#include "game/services/device/api_utils.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/fading_group.h"

void RatingController::OnEnable() {
    SingletonLayer::OnEnable();
    selected = false;
    for (size_t star = 0; star < listSelectRate->ChildCount(); ++star) {
        listSelectRate->Child(star)->Child(size_t{0})->SetActive(false);
    }
    ratingPanel->SetActive(true);
    thankPanel->SetActive(false);
}

void RatingController::ChoiceRate(int numberStar) {
    if (selected) return;
    selected = true;
    constexpr int never = 1000;   // beyond the last level, so the prompt never returns
    Save().SetGetLevelShowRating(never);
    for (size_t star = 0; star < static_cast<size_t>(numberStar); ++star) {
        Node* lit = listSelectRate->Child(star)->Child(size_t{0});
        lit->SetActive(true);
        lit->SetLocalScale(1.5f);
        TweenLocalScale(lit, {1, 1}, 0.3f, {.ease = Ease::OutBack, .realTime = true});
    }
    StartCoroutine(ShowPopupThank());
    if (numberStar > 4) APIUtils::RateApp();
}

// Uses real time, because the battle behind it is paused.
Coroutine RatingController::ShowPopupThank() {
    co_await RealSeconds(0.5f);
    ratingPanel->SetActive(false);
    auto* group = thankPanel->Child("Frame")->GetOrAdd<FadingGroup>();   // only the frame fades; the backdrop stays dim
    group->alpha = 0;
    thankPanel->SetActive(true);
    FadeTo(group, 1, 0.2f);
}

bool RatingController::OnBack() {
    Close();
    return true;
}
COMPONENT(RatingController)

SCREEN_PREVIEW(.name = "rating", .open = PreviewPopup<RatingController>)
