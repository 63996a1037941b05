#pragma once

#include "platform/scene/node.h"

// Plays a pooled prefab from Prefabs/Effects and returns it to the pool after `seconds` of real time. Returns null if
// there is no such effect.
Node* PlayEffect(std::string_view name, Vec2 position, float seconds = 1);

// The same for as long as its sprites, particles and explosions last. Returns that time in seconds.
float PlayWholeEffect(std::string_view name, Vec2 position);

// Takes an effect from the pool for good and makes it a child of `parent`, at its origin.
Node* AttachEffect(std::string_view name, Node* parent);
