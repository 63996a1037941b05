#pragma once

#include "platform/graphics/visual.h"

namespace engine {

// Draws the visuals under its node as one unit, such as a machine's parts or a fading panel. Other visuals are in front
// of or behind the whole group, orders inside it are relative to each other, and its colour, alpha and flash apply to
// all.
class Group : public Visual {
public:
    Group();
    Rect Bounds() const override { return {}; }
    void Paint(Painter& painter) override;

protected:
    // Enabling or disabling a group reassigns the visuals under it.
    void OnShow() override;
    void OnHide() override;

private:
    friend class Renderer;
    void RefreshParts();
    void Collect(const Node& node);
    void Flatten(std::vector<Visual*>& found);   // appends all parts, including those of nested groups

    std::vector<Visual*> parts;   // back to front
    bool isDirty = true;

    PROPERTIES(Visual)
};

// Screen-space root for UI. Positions under its node are in canvas units from the centre of the screen, y up. Canvases
// are stacked by `order`. See Camera::CanvasSize.
class Canvas : public Group {
public:
    Canvas() { layer = DrawLayer::Canvas; }
    void OnCreate() override;
    static const std::vector<Ref<Canvas>>& All();

    // It covers the screen: the world and canvases of a lower order aren't drawn, and their textures may be released.
    bool isOpaque = false;

    PROPERTIES(Group, isOpaque)
};

// Clips the visuals under its node to its rect.
class Mask : public Group {
public:
    float fadeTop = 0;   // height of a soft top edge

    void Paint(Painter& painter) override;

    PROPERTIES(Group, fadeTop)
};

}   // namespace engine
