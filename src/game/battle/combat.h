#pragma once

#include "platform/collision/contacts.h"

// What the weapons of ships, drones, elites and bosses have in common.

// Plays a prefab of Prefabs/Effects, which returns to the pool after `seconds` of real time.
Node* PlayEffect(std::string_view name, Vec2 position, float seconds = 1);

// Rotates `heading` towards `wanted` by at most `maxDegrees`. Returns a unit vector.
Vec2 TurnTowards(Vec2 heading, Vec2 wanted, float maxDegrees);

// Reflects `direction` off a side edge, or off the top or bottom edge. `minAngle`, in degrees, bends a bounce that
// would otherwise run almost vertically. Returns a unit vector.
Vec2 BounceOffSide(Vec2 direction, float minAngle);
Vec2 BounceOffEnd(Vec2 direction, float minAngle);

// Each returns false, and does nothing, if the node is something else. The effect, if any, plays at the enemy.
bool DamageEnemy(Node& node, float damage, std::string_view effect = {});
bool DestroyShot(Node& node);

// Damages each enemy collider in a circle, apart from those of `except`.
struct Blast {
    Vec2 center;
    float radius = 0;
    float damage = 0;
    std::string_view effect = {};   // played at each enemy
    const Node* except = nullptr;
};
void DamageEnemies(const Blast& blast);
void DestroyEnemyShots(Vec2 center, float radius);
