#pragma once

#include "game/services/online/my_play_fab_manager.h"

// The key of a short text on why the player isn't logged in.
const char* ObstacleText(MyPlayFabManager::Obstacle obstacle);
