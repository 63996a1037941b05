#pragma once

#include "platform/scene/node.h"

// Plays a pooled prefab from Prefabs/Effects and returns it to the pool after `seconds` of real time. Returns null if
// there is no such effect.
Node* PlayEffect(std::string_view name, Vec2 position, float seconds = 1);

// The same for as long as its sprites, particles and explosions last. Returns that time in seconds.
float PlayWholeEffect(std::string_view name, Vec2 position);

// Spawns an effect as a child of `parent`, at its origin. It is never returned to the pool.
Node* AttachEffect(std::string_view name, Node* parent);
