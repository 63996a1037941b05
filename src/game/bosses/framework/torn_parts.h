#pragma once

#include "platform/graphics/sprite.h"

// A damaged look: while its node is on, some parts of a machine show the pictures of its damaged drawing. The whole
// plates break off as it is switched on, and tumble away.
class TornParts : public Component {
public:
    void Enabled() override;
    void Disabled() override;

private:
    std::string drawing;              // "Bosses/Diptera-damaged"
    std::vector<Sprite*> parts;       // called like the drawing's
    std::vector<Sprite*> gone;        // nothing is left of them
    std::vector<std::string> whole;   // their pictures before
    AUTHORED(Component, drawing, parts, gone)
};

// A piece that has broken off.
class Wreck : public Component {
public:
    void BreakOff(const Sprite& part, Vec2 middle);

    void Frame() override;

private:
    Sprite* sprite = nullptr;
    Vec2 speed;       // units/s
    float spin = 0;   // degrees/s
    float age = 0;    // s
    AUTHORED(Component, sprite)
};
