#pragma once

#include "platform/graphics/sprite.h"

// Damage visuals: while this node is active, `parts` show sprites from the damaged drawing. On activation, copies of
// the intact sprites break off and tumble away.
class TornParts : public Component {
public:
    void Enabled() override;
    void Disabled() override;

private:
    std::string drawing;              // e.g. "Bosses/Diptera-damaged"
    std::vector<Sprite*> parts;       // node names match the drawing's part names
    std::vector<Sprite*> gone;        // hidden while damaged
    std::vector<std::string> whole;   // sprite names of `parts` before the damage
    AUTHORED(Component, drawing, parts, gone)
};

// A piece of debris that has broken off.
class Wreck : public Component {
public:
    void BreakOff(const Sprite& part, Vec2 center);

    void Frame() override;

private:
    Sprite* sprite = nullptr;
    Vec2 speed;       // units/s
    float spin = 0;   // degrees/s
    float age = 0;    // s
    AUTHORED(Component, sprite)
};
