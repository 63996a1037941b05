#pragma once

#include "game/core/upcall.h"

// What the session needs from higher layers.
namespace upcall {

// Multiplies the damage of the player's ships. Does nothing outside a battle.
inline constinit Upcall<void(float factor)> setShipDamageFactor;

}   // namespace upcall
