#pragma once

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
    float Stack() const;

    float stackCur = 0;   // decays in battle; while it is 0, the saved stack counts
    float stackOld = 0;   // its value when it was last saved and applied in battle, once per whole point
    PROPERTIES(TSingleton)
};
