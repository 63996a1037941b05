#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "harness/empty_battle.h"
#include "harness/world.h"

// A battle without a level: a pooled boss or miniboss against a stationary ship.
struct Arena {
    Arena();

    // Spawns a boss above the screen and moves it to `position`, where it starts fighting.
    BaseEnemy* Spawn(const std::string& name, Vec2 position = {0, 2.2f});
    // Damages the first vulnerable hit box until the boss is beaten or time runs out. Returns the elapsed seconds.
    float Fight(BaseEnemy& boss, float damagePerSecond, float maxSeconds);

    // The enemy bullets in flight whose name starts with that.
    long CountShots(std::string_view name) const;

    void SetHard() { battle->isHard = true; }
    // Removes all enemy bullets and pickups.
    void Clear();

    World world;
    EmptyBattle* battle = nullptr;
    Node* ship = nullptr;
};
