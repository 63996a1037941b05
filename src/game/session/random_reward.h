#pragma once

#include "game/data/names.h"

// The inventory item of a booster.
ITEM_NAME ItemOf(BOOSTER_TYPE type);

// Replaces a "random booster" or "random ship piece" with an actual item. Other items are returned unchanged.
ITEM_NAME DrawReward(ITEM_NAME item);
