#pragma once

#include "platform/scene/component.h"

// The kind of reward that a burst of icons shows.
enum class REWARD_QUEST { GOLD, CRYSTAL, OTHER };

// Flies its child icons from where a reward was given to the matching counter:
//     Instantiate("UI/Effects/GoldBurst", canvas)->SetWorldPosition(button->WorldPosition());
class CoinEffectController : public Component {
public:
    // For "UI/Effects/ItemBurst", which shows any reward.
    void SetIcon(const std::string& picture);

    void OnEnable() override { StartCoroutine(MoveToTarget()); }

private:
    Coroutine MoveToTarget();

    REWARD_QUEST rwQuest = REWARD_QUEST::GOLD;
    PROPERTIES(Component, rwQuest)
};
