#pragma once

#include "platform/graphics/visual.h"

namespace engine {

// Makes all that is drawn below its node one thing: others lie before or behind the whole of it, the orders below count
// only among themselves, and colour, alpha and flash act on all of it. A machine's parts, a fading panel.
class Group : public Visual {
public:
    Group();
    Box Bounds() const override { return {}; }
    void Paint(Painter& painter) override;

protected:
    // Switched on or off alone, it changes who draws the others.
    void Shown() override;
    void Hidden() override;

private:
    friend class View;
    void Bring();   // the parts up to date
    void Collect(const Node& node);
    void List(std::vector<Visual*>& found);   // all parts, also of the groups among them

    std::vector<Visual*> parts;   // from the back to the front
    bool isStale = true;

    AUTHORED(Visual)
};

// A screen in front of the camera: below its node places are in canvas units from the middle of the screen, y up.
// Canvases lie on each other by their order. See Camera::CanvasSize.
class Canvas : public Group {
public:
    Canvas() { layer = DrawLayer::Canvas; }
    void Created() override;
    static const std::vector<Ref<Canvas>>& All();

    AUTHORED(Group)
};

// Shows what is drawn below its node within its room alone.
class Mask : public Group {
public:
    void Paint(Painter& painter) override;

    AUTHORED(Group)
};

}   // namespace engine
