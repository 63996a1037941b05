#pragma once

#include "platform/graphics/sprite.h"

namespace engine {

// A button's background: a raised face that sinks onto the lip below it when pressed.
class Plate : public Sprite {
public:
    float lip = 8;                                 // height of the lip at the bottom of the sprite
    std::string offPicture;                        // flat sprite for the disabled state
    Color pressColor{0.039f, 0.055f, 0.102f, 1};   // tints the pressed face

    // How far the node has moved down; the sprite's bottom edge stays in place.
    void SetSunk(float value) { sunk = value; }
    void SetOff(bool value) { isOff = value; }

    void Paint(Painter& painter) override;

private:
    void PaintSunk(Painter& painter) const;

    float sunk = 0;
    bool isOff = false;
    AUTHORED(Sprite, lip, offPicture, pressColor)
};

}   // namespace engine
