#include "game/battle/player/ship_bullet.h"

COMPONENT(ShipBullet)
