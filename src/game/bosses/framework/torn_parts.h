#pragma once

#include "platform/graphics/sprite.h"

// Damage visuals: while this node is active, `parts` show sprites from the damaged drawing. On activation, copies of
// the intact sprites break off and tumble away.
class TornParts : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::string drawing;                          // e.g. "Bosses/Diptera-damaged"
    std::vector<Sprite*> parts;                   // node names match the drawing's part names
    std::vector<Sprite*> hiddenParts;             // hidden while damaged
    std::vector<std::string> intactSpriteNames;   // sprite names of `parts` before the damage
    PROPERTIES(Component, drawing, parts, hiddenParts)
};

// A piece of debris that has broken off.
class Wreck : public Component {
public:
    // Throws a copy of the part away from `center`. A larger `force` throws it farther.
    static void BreakOff(const Sprite& part, Vec2 center, float force = 1);

    void Update() override;

private:
    void Launch(const Sprite& part, Vec2 center, float force);

    Sprite* sprite = nullptr;
    Vec2 velocity;    // units/s
    float spin = 0;   // degrees/s
    float age = 0;    // s
    PROPERTIES(Component, sprite)
};
