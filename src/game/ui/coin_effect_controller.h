#pragma once

#include "game/data/names.h"
#include "platform/scene/component.h"

// The kind of reward that a burst of icons shows.
enum class REWARD_QUEST { GOLD, CRYSTAL, OTHER };

// Flies its child icons from where a reward was given to the matching counter.
class CoinEffectController : public Component {
public:
    static void Play(ITEM_NAME item, Vec2 worldPosition);

    void OnEnable() override { StartCoroutine(MoveToTarget()); }

private:
    Coroutine MoveToTarget();

    REWARD_QUEST rwQuest = REWARD_QUEST::GOLD;
    PROPERTIES(Component, rwQuest)
};
