#include "player/magnet.h"

void Magnet::CheckItem() {}

void Magnet::CancelPull() {}

void Magnet::CancelCheck() {}

void Magnet::RemoveItem(Item*) {}

COMPONENT(Magnet)
