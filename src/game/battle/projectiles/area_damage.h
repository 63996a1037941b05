#pragma once

#include "platform/collision/contacts.h"

// Each returns false, and does nothing, if the node is something else. The effect, if any, plays at the enemy.
bool DamageEnemy(Node& node, float damage, std::string_view effect = {});
bool DestroyShot(Node& node);
bool HitShip(Node& node);

// Damages each enemy collider in a circle or box, apart from those of `except`.
struct Blast {
    Vec2 center;
    float radius = 0;
    float damage = 0;
    std::string_view effect = {};   // played at each enemy
    const Node* except = nullptr;
    Vec2 boxSize = {};   // used instead of the radius, if set
};
void DamageEnemies(const Blast& blast);
void DestroyEnemyShots(Vec2 center, float radius);
void DestroyEnemyShots(const Rect& box);
