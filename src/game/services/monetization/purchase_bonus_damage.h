#pragma once

// Temporary damage bonus for making a purchase. Not implemented yet.
class PurchaseBonusDamage {
public:
    static void ChangeBuffDamage() {}       // at the start of a level
    static void CountStackPer1Second() {}   // decays the bonus
    static void SaveStack() {}
};
