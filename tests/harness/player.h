#pragma once

#include <gtest/gtest.h>

#include "game/data/game_data.h"
#include "harness/fresh_profile.h"
#include "platform/io/preferences.h"
#include "platform/scene/node.h"
#include "platform/scene/scene.h"

// GameData with all level design loaded and a new player's save.
struct PlayerTest : testing::Test {
    void SetUp() override { Restart(); }
    void TearDown() override { Scene::Clear(); }

    // Simulates restarting the game: only saved state survives.
    void Restart() {
        Scene::Clear();
        Preferences::Load();
        data = Node::Create("GameData")->Add<GameData>();
        data->LoadData();
        data->Init();
        data->InitDataQuest();
        keeper = data->dataKeeper();
    }

    FreshProfile profile;
    GameData* data = nullptr;
    DataKeeper* keeper = nullptr;
};
