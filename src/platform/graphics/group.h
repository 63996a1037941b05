#pragma once

#include "platform/graphics/visual.h"

// Makes all that is drawn below its node one thing: others lie before or behind the whole of it, the orders below count
// only among themselves, and colour, alpha and flash act on all of it. A machine's parts, a fading panel.
class Group : public Component {
public:
    Color color;
    float alpha = 1;
    float flash = 0;
    Color flashColor;
    DrawLayer layer = DrawLayer::Default;
    int order = 0;

    AUTHORED(Component, color, alpha, flash, flashColor, layer, order)
};

Tween AlphaTo(Group* group, float alpha, Pace pace, Tweening how = {});
Tween FlashTo(Group* group, float flash, Pace pace, Tweening how = {});

// A screen in front of the camera: below its node places are in canvas units from the middle of the screen, y up.
// Canvases lie on each other by their order. See Camera::CanvasSize.
class Canvas : public Group {
public:
    void Created() override;

    AUTHORED(Group)
};

// What is drawn below its node shows only within the room of the node's own visual or Area.
class Mask : public Component {
public:
    Box room;    // seen from its node; on a canvas the node's Area sets it
    Vec2 size;   // authored: the room around the node

    void Created() override;

    AUTHORED(Component, size)
};
