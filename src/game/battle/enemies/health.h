#pragma once

// What an enemy can still take. Overkill leaves it below 0.
struct IHealth {
    float health = 0, maxHealth = 0;

    void Set(float value) { health = maxHealth = value; }
    // True when nothing is left.
    bool TakeDamage(float damage) {
        health -= damage;
        return health <= 0;
    }
    // A share: 1 is unhurt.
    float GetHealthLeftPercent() const { return maxHealth > 0 ? health / maxHealth : 0; }
};
