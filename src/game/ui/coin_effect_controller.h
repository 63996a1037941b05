#pragma once

#include "platform/scene/component.h"

// What a burst of a reward's signs shows.
enum class REWARD_QUEST { GOLD, CRYSTAL, OTHER };

// The signs below its node fly from where a reward was given to the counter that holds it:
//     Copy("UI/Effects/GoldBurst", canvas)->SetPosition(button->Position());
class CoinEffectController : public Component {
public:
    void Enabled() override { Start(MoveToTarget()); }

private:
    Routine MoveToTarget();

    REWARD_QUEST rwQuest = REWARD_QUEST::GOLD;
    AUTHORED(Component, rwQuest)
};
