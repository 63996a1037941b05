#pragma once

#include "platform/scene/node.h"

class Bullet;

// How enemies aim and fire. Their art, and that of their guns and bullets, points down.

constexpr float enemyShotDamage = 10;

// The unit vector from a point to the ship; straight down if the ship is there.
Vec2 DirectionToShip(Vec2 from);

// The rotation, in degrees, at which a node's down vector points along `direction`.
inline float Facing(Vec2 direction) { return direction.Angle() + 90; }
// The shortest turn, in degrees counter-clockwise, that points the node's down vector along `direction`.
float AngleToFace(const Node& node, Vec2 direction);

// Fires a prefab from Prefabs/Bullets and lists it as an enemy bullet in flight. `direction` is a unit vector. Returns
// null if there is no such bullet.
Bullet* FireBullet(std::string_view bulletName, Vec2 from, Vec2 direction, float speed);
