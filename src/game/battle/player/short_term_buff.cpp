/*
 * Answers queries about three boosts to damage, gold and shield. Damage and gold stay in force for
 * as long as their flags are set, while asking about the shield uses it up.
 */
#include "game/core/singleton.h"

constexpr float boostTime = 3600;   // s

// Holds timed boosts to damage, shield and gold.
class ShortTermBuff : public TSingleton<ShortTermBuff> {
public:
    // Falls back to 1 so that callers can multiply without checking: 10 damage becomes 13 when
    // boosted.
    float BoostDamage() const { return isDamageBoosting ? boostDamage : 1; }
    float GoldBoosting() const { return isGoldBoosting ? goldBoostAmount : 1; }
    // Reading clears the flag, so ask only when the shield will really be granted.
    bool ShieldBoosting() { return std::exchange(isShieldBoosting, false); }   // true once
    void ActiveDamageBoost() {
        if (boostDamageTime <= 0) boostDamageTime = boostTime;
    }

private:
    bool isDamageBoosting = false, isShieldBoosting = false, isGoldBoosting = false;
    float boostDamage = 1.3f, goldBoostAmount = 3;                                               // multipliers
    float boostDamageTime = boostTime, boostShieldTime = boostTime, boostGoldTime = boostTime;   // s
    PROPERTIES(TSingleton, boostDamage, goldBoostAmount, boostDamageTime, boostShieldTime, boostGoldTime)
};

COMPONENT(ShortTermBuff)   // dormant
