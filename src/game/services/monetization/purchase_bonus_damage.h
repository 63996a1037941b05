#pragma once

// Purchases make the ship's shots heavier for a while. There are none yet.
class PurchaseBonusDamage {
public:
    static void ChangeBuffDamage() {}       // at the start of a level
    static void CountStackPer1Second() {}   // wears off
    static void SaveStack() {}
};
