#include "game/battle/player/pickups/item_ui.h"

#include "game/battle/modes/game_controller.h"
#include "platform/graphics/sprite.h"

void ItemUI::OnCreate() {
    SceneSingleton::OnCreate();
    for (Timer* timer : {&magnet, &overLoad, &shield}) timer->icon->SetActive(false);
}

void ItemUI::Show(Timer& timer, float time, bool reset) {
    timer.remaining = time;
    if (!reset) {
        timer.duration = time;
        timer.icon->SetActive(true);
    }
    timer.icon->SetSiblingIndex(GetNode()->ChildCount());
}

void ItemUI::Cancel(Timer& timer) {
    timer.remaining = 0;
    timer.icon->SetActive(false);
}

void ItemUI::Update() {
    for (Timer* timer : {&magnet, &overLoad, &shield}) {
        if (!timer->icon->IsActive()) continue;
        timer->ring->fillAmount = std::clamp(timer->remaining / timer->duration, 0.0f, 1.0f);
        timer->remaining -= Time::Delta() * GameController::Instance()->powerupCountDownRate;
        if (timer->remaining <= 0) timer->icon->SetActive(false);
    }
}

COMPONENT(ItemUI)
