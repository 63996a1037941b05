#include "player/item.h"

void Item::InititalScatter() {}

void Item::ItemFall() {}

void Item::ItemPull(Magnet*, ShipController*) {}

void Item::StopBeingPull() {}

void Item::ItemRemove() {}

void Item::ItemEffect() {}

void Item::Created() {}

void Item::Disabled() {}

COMPONENT(Item)
