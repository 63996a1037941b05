#pragma once

#include <string>

#include "game/data/names.h"
#include "platform/io/record.h"

// An amount of one item given to the player. UIPlayerInfor::AddReward grants it, truncated to an integer.
struct UIReward {
    UIReward() = default;
    // PIECE is replaced by a random ship's piece.
    UIReward(ITEM_NAME item, float amount);

    ITEM_NAME itemReward = ITEM_NAME::GOLD_SMALL_AMOUNT;
    float sumReward = 0;
    ITEM_TYPE itemType = ITEM_TYPE::COMMON;
    std::string BGReward;   // background sprite
    // Drop chance from each type of loot box, in percent.
    float pClassicBox = 0;
    float pRareBox = 0;
    float pEpicBox = 0;

    RECORD(itemReward, sumReward, itemType, BGReward, pClassicBox, pRareBox, pEpicBox)
};
