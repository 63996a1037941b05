#include "player/ship_bullet.h"

COMPONENT(ShipBullet)
