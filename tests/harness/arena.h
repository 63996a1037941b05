#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "harness/world.h"

// A battle without a level: a boss or miniboss from the pool against a ship that stands still.
struct Arena {
    Arena();

    // From above the screen into its place, where it begins to fight.
    BaseEnemy* Bring(const std::string& name, Vec2 place = {0, 2.2f});
    // Hits whatever can be hit, until it is beaten or the time is over. Gives the seconds that it took.
    float Fight(BaseEnemy& boss, float damagePerSecond, float mostSeconds);

    void SetHard();
    // Away with shots and pickups.
    void Clear();

    World world;
    GameController* battle = nullptr;
    Node* ship = nullptr;
};
