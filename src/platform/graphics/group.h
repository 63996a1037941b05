#pragma once

#include "platform/graphics/visual.h"

// Makes all that is drawn below its node one thing: others lie before or behind the whole of it, the orders below count
// only among themselves, and colour, alpha and flash act on all of it. A machine's parts, a fading panel.
class Group : public Visual {
public:
    Box Bounds() const override { return {}; }
    void Paint(Painter& painter) override;

    AUTHORED(Visual)
};

// A screen in front of the camera: below its node places are in canvas units from the middle of the screen, y up.
// Canvases lie on each other by their order. See Camera::CanvasSize.
class Canvas : public Group {
public:
    void Created() override;

    AUTHORED(Group)
};

// Shows what is drawn below its node within its room alone.
class Mask : public Group {
public:
    void Paint(Painter& painter) override;

    AUTHORED(Group)
};
