#pragma once

#include <gtest/gtest.h>

#include "game/data/game_data.h"
#include "harness/fresh_profile.h"
#include "platform/io/preferences.h"
#include "platform/scene/node.h"
#include "platform/scene/stage.h"

// A data root with all level design and a new player's save.
struct PlayerTest : testing::Test {
    void SetUp() override { Restart(); }
    void TearDown() override { Stage::Clear(); }

    // As a new start of the game finds it: only what was saved is left.
    void Restart() {
        Stage::Clear();
        Preferences::Load();
        data = Node::Make("GameData")->Add<GameData>();
        data->LoadData();
        data->Init();
        data->InitDataQuest();
        keeper = data->dataKeeper();
    }

    FreshProfile profile;
    GameData* data = nullptr;
    DataKeeper* keeper = nullptr;
};
