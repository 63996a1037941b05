#pragma once

#include "platform/scene/tween.h"

namespace engine {

class Group;
class Painter;

// What lies in front of what. Within one layer the order decides, then the order of the tree.
enum class DrawLayer : uint8_t { Background, Scenery, Default, Effects, Bullets, Front, Canvas };

// How it is coloured. A pooled one begins each life as it began the first.
struct Look {
    Color color;
    float alpha = 1;   // times the colour's
    float flash = 0;   // how much of the flash's colour covers its own
    Color flashColor;
    float glow = 0;   // 1: light that is added to what lies behind
};

// Base of all that is drawn, in the world and on the canvas.
//
// In the world visuals are sorted by layer and order. On a canvas the order of the tree decides, as long as nobody asks
// for an order of its own; a Group keeps what is below it together.
class Visual : public Component, public Look {
public:
    DrawLayer layer = DrawLayer::Default;
    int order = 0;
    bool pressable = true;   // on a canvas: a finger touches it, not what lies behind

    // The room that it fills, seen from its node. Nothing: as much as it needs. On a canvas the node's Area sets it.
    const Box& Room() const { return room; }
    void SetRoom(Box value);
    Vec2 Size() const { return room.Size(); }
    void SetSize(Vec2 value);   // the node stays where it is in the room, at first in its middle

    // A template's "size" makes a room around the node.
    void Created() override;

    // All that it draws lies in here, seen from its node.
    virtual Box Bounds() const = 0;
    virtual void Paint(Painter& painter) = 0;

    // In the camera's view when last looked at, once a frame.
    bool IsVisible() const { return visible; }

    void Taken() override;
    void Enabled() final;
    void Disabled() final;

protected:
    // Switched on or off.
    virtual void Shown() {}
    virtual void Hidden() {}
    virtual void RoomChanged() {}

private:
    friend class View;
    friend class Group;
    Box room;
    Vec2 size;   // authored
    std::optional<Look> firstLook;
    bool visible = false, isGroup = false;

    // The view's notes: who draws it, and where it stands in the lists, from 1.
    Group* group = nullptr;
    int depth = 0;
    uint32_t seat = 0, place = 0;

    AUTHORED(Component, size, color, alpha, flash, flashColor, glow, layer, order, pressable)
};

Tween ColorTo(Visual* visual, Color color, Pace pace, Tweening how = {});
Tween AlphaTo(Visual* visual, float alpha, Pace pace, Tweening how = {});
Tween FlashTo(Visual* visual, float flash, Pace pace, Tweening how = {});
// Shows that it was hit: covered by its flash's colour at once, then less and less.
Tween Blink(Visual* visual, float seconds = 0.1f);
Tween SizeTo(Visual* visual, Vec2 size, Pace pace, Tweening how = {});

}   // namespace engine
