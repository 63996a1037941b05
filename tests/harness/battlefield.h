/*
 * Sets up a battle from an inline prefab whose ship is a bare node to aim at, then puts pooled
 * enemies into a formation. Add fills in an enemy's record and scaling by hand and registers it
 * with the battle that the constructor created.
 */
#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/data/levels/definitions.h"
#include "game/data/levels/difficulty.h"
#include "harness/empty_battle.h"
#include "harness/world.h"

// A battle with a target in place of the ship, and a formation that enemies can be put into.
struct Battlefield {
    // Declared first, so it exists before the initializer of `formation` creates a node, and is
    // destroyed last.
    World world;

    Battlefield() {
        auto battle = Prefab::Read(Json::Parse(R"({"InGameSound": {}, "EmptyBattle": {"shipTransform": "Ship"},
                                                    "children": [{"name": "Ship", "at": [0.5, -3]}]})"),
                                   "Battle");
        ship = battle->Instantiate()->Child("Ship");
    }

    BaseEnemy* Add(const std::string& name, Vec2 slot, Enemy record) {
        Node* node = Pooling::Instance().SpawnEnemy(name, false);
        node->SetParent(formation);
        node->SetLocalPosition(slot);
        auto* enemy = node->Get<BaseEnemy>();
        record.enemyName = enemy->enemyName = name;
        enemy->SetPreference();
        enemy->Init(record, {});
        enemy->SetProp(record, {}, {}, scaling);
        GameController::Instance()->AddEnemy(enemy);
        // Activation comes last, when the record and scaling are already applied.
        node->SetActive(true);
        return enemy;
    }

    DifficultScaling scaling;
    Node* ship = nullptr;
    Node* formation = Node::Create("Formation");
};
