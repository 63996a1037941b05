#include "game/battle/player/pickups/item_ui.h"

#include "game/battle/modes/game_controller.h"
#include "platform/graphics/sprite.h"

void ItemUI::Created() {
    instance = this;
    for (Timer* timer : {&magnet, &overLoad, &shield}) timer->icon->SetActive(false);
}

void ItemUI::Show(Timer& timer, float time, bool reset) {
    timer.left = time;
    if (!reset) {
        timer.whole = time;
        timer.icon->SetActive(true);
    }
    timer.icon->SetSiblingIndex(GetNode()->ChildCount());
}

void ItemUI::Cancel(Timer& timer) {
    timer.left = 0;
    timer.icon->SetActive(false);
}

void ItemUI::Frame() {
    for (Timer* timer : {&magnet, &overLoad, &shield}) {
        if (!timer->icon->IsActive()) continue;
        timer->ring->share = std::clamp(timer->left / timer->whole, 0.0f, 1.0f);
        timer->left -= Time::Delta() * GameController::Instance()->powerupCountDownRate;
        if (timer->left <= 0) timer->icon->SetActive(false);
    }
}

COMPONENT(ItemUI)
