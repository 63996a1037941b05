#pragma once

// An enemy's hit points. Overkill leaves them below 0.
struct IHealth {
    float health = 0, maxHealth = 0;

    void Set(float value) { health = maxHealth = value; }
    // Returns true if no health is left.
    bool TakeDamage(float damage) {
        health -= damage;
        return health <= 0;
    }
    // A fraction: 1 is full health.
    float GetHealthLeftPercent() const { return maxHealth > 0 ? health / maxHealth : 0; }
};
