#pragma once

#include "platform/scene/tween.h"

namespace engine {

class Group;
class Painter;

// Draw layers, back to front. Within a layer visuals are sorted by `order`, then by hierarchy order.
enum class DrawLayer : uint8_t { Background, Scenery, Default, Effects, Bullets, Front, Canvas };

// A visual's colour settings. A pooled visual gets its initial values back on every spawn.
struct Look {
    Color color;
    float alpha = 1;   // multiplies color.alpha
    float flash = 0;   // 0 to 1: blend towards flashColor
    Color flashColor;
    float glow = 0;   // 0: alpha blending, 1: additive
};

// Base class of everything that is drawn, in the world or on a canvas.
//
// In the world, visuals are sorted by layer and order. On a canvas they are drawn in hierarchy order unless they set an
// order. A Group keeps its descendants together.
class Visual : public Component, public Look {
public:
    DrawLayer layer = DrawLayer::Default;
    int order = 0;
    bool pressable = true;   // on a canvas: receives touches and blocks what is behind it

    // The local-space rect to fill. If empty, the visual has its natural size. On a canvas the node's Layout sets it.
    const Box& Room() const { return room; }
    void SetRoom(Box value);
    Vec2 Size() const { return room.Size(); }
    void SetSize(Vec2 value);   // keeps the pivot, which is initially the centre

    // Applies the prefab's "size", centred on the node.
    void Created() override;

    // Local-space bounds of everything it draws.
    virtual Box Bounds() const = 0;
    virtual void Paint(Painter& painter) = 0;

    // Whether it was in the camera's view at the last check (once per frame).
    bool IsVisible() const { return visible; }

    void Taken() override;
    void Enabled() final;
    void Disabled() final;

protected:
    // Called when enabled or disabled.
    virtual void Shown() {}
    virtual void Hidden() {}
    virtual void RoomChanged() {}

private:
    friend class View;
    friend class Group;
    Box room;
    Vec2 size;   // from the prefab
    std::optional<Look> firstLook;
    bool visible = false, isGroup = false;

    // Renderer bookkeeping. The indices are 1-based.
    Group* group = nullptr;
    int depth = 0;
    uint32_t seat = 0, place = 0;

    AUTHORED(Component, size, color, alpha, flash, flashColor, glow, layer, order, pressable)
};

Tween ColorTo(Visual* visual, Color color, Pace pace, Tweening options = {});
Tween AlphaTo(Visual* visual, float alpha, Pace pace, Tweening options = {});
Tween FlashTo(Visual* visual, float flash, Pace pace, Tweening options = {});
// Hit flash: sets flash to 1 and fades it out.
Tween Blink(Visual* visual, float seconds = 0.1f);
Tween SizeTo(Visual* visual, Vec2 size, Pace pace, Tweening options = {});

}   // namespace engine
