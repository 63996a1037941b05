#include "game/ui/tut_focus_controller.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/ui/layer_manager.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

namespace {

const TweenOptions fivePulses{.ease = Ease::InOutSine, .loops = 10, .loop = Loop::PingPong};
constexpr float pulseTime = 0.45f;    // s each way
constexpr float replayInterval = 6;   // s
constexpr float dimmerAlpha = 0.55f;
// s. Then the dimmer lifts and the caption goes, as a lesson may be ignored. The hand stays.
constexpr float dimTime = 3, captionTime = 5;

// In the order of TutorialData.
constexpr const char* captions[] = {
    "txt_tut_upgrade_ship",    "txt_tut_unlock_ship", "txt_tut_select_new_ship",  "txt_tut_evolve_ship",
    "txt_tut_gacha",           "txt_tut_daily_quest", "txt_tut_achievement",      "txt_tut_endless",
    "txt_tut_pilot_training",  "txt_tut_booster",     "txt_tut_back_to_campaign", "txt_tut_unlock_drone",
    "txt_tut_unlock_hard_mode"};
static_assert(std::size(captions) == static_cast<size_t>(TutorialData::MAX));

bool IsFirstInQueue(TutorialData tutorial) {
    return !Save().GetTutorialQueue().empty() && Save().GetTutorialQueue().front() == tutorial;
}

Coroutine Dim(Ref<Visual> dimmer) {
    co_await TweenAlpha(dimmer, dimmerAlpha, 0.25f);
    if (dimmer) TweenAlpha(dimmer, 0, 0.6f, {.delay = dimTime});
}

Coroutine Beckon(Ref<Node> pointer) {
    while (pointer) {
        TweenLocalScale(pointer->Child("Ring"), 0.62f, pulseTime, fivePulses);
        TweenLocalPosition(pointer->Child("Hand"), {8, 8}, pulseTime, fivePulses);
        co_await Seconds{replayInterval};
    }
}

}   // namespace

void TutFocusController::Complete(TutorialData tutorial) {
    if (IsFirstInQueue(tutorial)) Save().SetTutorialStep(0);
    Save().AddTutorialSuccess(tutorial);
}

void TutFocusController::Start() {
    Node& control = *GetNode()->Parent();
    toggle = control.Get<Toggle>();
    if (auto* button = control.Get<Button>()) {
        button->onTap = [self = Ref(this), previous = std::move(button->onTap)] {
            if (self) self->ChangeTutorialStep();
            if (previous) previous();
        };
    }
}

void TutFocusController::LateUpdate() {
    if (toggle && IsBeingTaught()) {
        if (toggle->IsOn()) ChangeTutorialStep();
        else if (Save().GetTutorialStep() > stepCurrent) Save().SetTutorialStep(stepCurrent);
    }
    if (IsCurrent() && !IsCovered()) ShowMarker();
    else HideMarker();
}

void TutFocusController::ChangeTutorialStep() {
    if (!IsCurrent()) return;
    if (isFinalFocus) Complete(condition);
    else if (stepNext) Save().SetTutorialStep(*stepNext);
}

bool TutFocusController::IsBeingTaught() const { return Save().GetEnableTutorial() && IsFirstInQueue(condition); }

bool TutFocusController::IsCurrent() const { return IsBeingTaught() && Save().GetTutorialStep() == stepCurrent; }

// Whether a tap would hit something else, such as a popup, a panel or a lock, or soon will.
bool TutFocusController::IsCovered() const {
    if (LayerManager::Instance() && LayerManager::Instance()->isPopupDue) return true;
    const Visual* hit = Touch::VisualAt(GetNode()->WorldPosition());
    return hit && !hit->GetNode()->IsDescendantOf(GetNode()->Parent());
}

// The tab bar stays in view with every screen, where a caption or a hand could hide prices.
bool TutFocusController::CanExplain() const {
    const bool isTab = !GetNode()->GetInParents<BaseLayer>();
    const BaseLayer* screen = LayerManager::Instance() ? LayerManager::Instance()->Top() : nullptr;
    return !isTab || !screen || screen->HasRoomForCaption();
}

// The marker is a child of the canvas, so that no neighbour or mask hides it.
void TutFocusController::ShowMarker() {
    if (!focusObject) {
        focusObject = Instantiate("UI/Menu/TutorialMarker", Scene::Find("UICanvas"));
        isExplained = false;
        StartCoroutine(Beckon(focusObject->Child("Pointer")));
    }
    const bool canExplain = CanExplain();
    for (const char* part : {"Caption", "Pointer/Dimmer", "Pointer/Hand"})
        focusObject->Child(part)->SetActive(canExplain);
    if (canExplain && !std::exchange(isExplained, true)) Explain();
    Vec2 target = focusObject->ToLocal(GetNode()->WorldPosition());
    float side = target.y < 0 ? 1 : -1;   // the hand and the caption stay towards the middle of the screen
    focusObject->Child("Pointer")->SetLocalPosition(target);
    focusObject->Child("Pointer")->SetLocalScale(Vec2{target.x < 0 ? 1.0f : -1.0f, side});
    focusObject->Child("Caption")->SetLocalPosition({0, target.y + side * captionDistance});
}

void TutFocusController::Explain() {
    Node* caption = focusObject->Child("Caption");
    caption->GetInChildren<Text>()->text = UILocalization::GetLocalizedValue(captions[static_cast<size_t>(condition)]);
    TweenAlpha(caption->Get<Visual>(), 0, 0.6f, {.delay = captionTime});
    StartCoroutine(Dim(focusObject->Child("Pointer/Dimmer")->Get<Visual>()));
}

void TutFocusController::HideMarker() {
    if (focusObject) focusObject->Destroy();
}

COMPONENT(TutFocusController)
