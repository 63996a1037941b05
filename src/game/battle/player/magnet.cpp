#include "game/battle/player/magnet.h"

#include "game/battle/player/pickups/item.h"
#include "game/battle/player/ship_controller.h"
#include "platform/collision/contacts.h"

constexpr float maxRange = 10;   // units

void Magnet::OnCreate() { shipController = GetNode()->Get<ShipController>(); }

void Magnet::CheckItem() {
    if (!checking.IsRunning()) checking = StartCoroutine(ItemChecking());
}

// Polls in real time, so it also finds pickups while the game is paused.
Coroutine Magnet::ItemChecking() {
    while (true) {
        for (const Hit& hit :
             Contacts::OverlapCircle(GetNode()->WorldPosition(), useMaxRange ? maxRange : magnetRange, "Item")) {
            auto* item = hit.node->Get<Item>();
            if (!item || std::ranges::find(itemsInRange, item) != itemsInRange.end()) continue;
            itemsInRange.push_back(item);
            item->ItemPull(this, shipController);
        }
        co_await RealSeconds(0.1f);
    }
}

void Magnet::CancelPull() {
    for (Item* item : itemsInRange) item->StopBeingPull();
    CancelCheck();
}

void Magnet::CancelCheck() {
    checking.Stop();
    itemsInRange.clear();
}

COMPONENT(Magnet)
