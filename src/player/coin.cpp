#include "player/item.h"

void Coin::ItemEffect() {}

COMPONENT(Coin)
