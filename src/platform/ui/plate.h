#pragma once

#include "platform/graphics/sprite.h"

namespace engine {

// The picture of a button: a face on a lip, which a press makes it sink onto.
class Plate : public Sprite {
public:
    float lip = 8;                                 // how much of the picture's foot it is
    std::string offPicture;                        // flat, for a button that is off
    Color pressColor{0.039f, 0.055f, 0.102f, 1};   // lies over a face that is down, thinly

    // By how much the node has sunk: the foot stays where it was.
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
