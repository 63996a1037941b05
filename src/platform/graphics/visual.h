#pragma once

#include "platform/scene/tween.h"

namespace engine {

class Group;
class Painter;

// Draw layers, back to front. Within a layer visuals are sorted by `order`, then by hierarchy order.
enum class DrawLayer : uint8_t { Background, Scenery, Default, Effects, Bullets, Front, Canvas };

// A visual's colour settings. A pooled visual gets its initial values back on every spawn.
struct Appearance {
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
class Visual : public Component, public Appearance {
public:
    DrawLayer layer = DrawLayer::Default;
    int order = 0;
    bool pressable = true;   // on a canvas: receives touches and blocks what is behind it

    // The local-space rect to fill. If empty, the visual has its natural size. On a canvas the node's Layout sets it.
    const Rect& LocalRect() const { return localRect; }
    void SetLocalRect(Rect value);
    Vec2 Size() const { return localRect.Size(); }
    void SetSize(Vec2 value);   // keeps the pivot, which is initially the centre

    // Applies the prefab's "size", centred on the node.
    void OnCreate() override;

    // Local-space bounds of everything it draws.
    virtual Rect Bounds() const = 0;
    virtual void Paint(Painter& painter) = 0;

    // Whether it was in the camera's view at the last check (once per frame).
    bool IsVisible() const { return visible; }

    void OnSpawn() override;
    void OnEnable() final;
    void OnDisable() final;

protected:
    // Called when enabled or disabled.
    virtual void OnShow() {}
    virtual void OnHide() {}
    virtual void OnRectChanged() {}
    // How far into its cycle a repeating effect is, from 0 to 1.
    float Phase(double cyclesPerSecond) const;

private:
    friend class Renderer;
    friend class Group;
    Rect localRect;
    Vec2 size;   // from the prefab
    std::optional<Appearance> initialAppearance;
    bool visible = false, isGroup = false;

    // Renderer bookkeeping. The indices are 1-based.
    Group* group = nullptr;
    int sortKey = 0;
    uint32_t bucketIndex = 0, listIndex = 0;

    PROPERTIES(Component, size, color, alpha, flash, flashColor, glow, layer, order, pressable)
};

Tween TweenColor(Visual* visual, Color color, TweenDuration pace, TweenOptions options = {});
Tween TweenAlpha(Visual* visual, float alpha, TweenDuration pace, TweenOptions options = {});
Tween TweenFlash(Visual* visual, float flash, TweenDuration pace, TweenOptions options = {});
// Hit flash: sets flash to 1 and fades it out.
Tween Blink(Visual* visual, float seconds = 0.1f);
Tween TweenSize(Visual* visual, Vec2 size, TweenDuration pace, TweenOptions options = {});

}   // namespace engine
