#pragma once

#include <optional>

#include "game/core/singleton.h"

// Each purchase adds points to a stack that decays with time spent in battle. While the remote switch is on, a point is
// one percent more damage, except in duels.
class PurchaseBonusDamage : public TSingleton<PurchaseBonusDamage> {
public:
    void AddStackByPurchase(int dollars);
    void ChangeBuffDamage();   // applies the bonus to the ship
    void CountStackPer1Second();
    void SaveStack() const;

private:
    std::optional<float> stackCur;   // unset until it is read from the save, which is updated once per whole point
    PROPERTIES(TSingleton)
};
