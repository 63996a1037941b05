#pragma once

#include "platform/graphics/atlas.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/visual.h"

namespace engine {

// Draws an atlas region in the world or on a canvas.
class Sprite : public Visual {
public:
    // Case-insensitive. An unknown name logs an error and draws nothing.
    void SetPicture(std::string_view name);
    // Shows a picture made at run time, or the rect `pixels` of it, until the next SetPicture. Null draws nothing.
    void SetTexture(std::shared_ptr<const Texture> texture, std::optional<Rect> pixels = {});
    const std::string& PictureName() const { return picture; }
    const AtlasRegion* Region() const { return region; }   // null without a picture, and before OnCreate

    bool flipX = false, flipY = false;
    FillMode fill = FillMode::Full;
    float fillAmount = 1;      // 0 to 1, for partial fill modes
    bool tiled = false;        // repeats to fill its rect
    Vec2 scroll;               // tiles per second, if tiled
    bool keepAspect = false;   // fits inside its rect instead of stretching

    void OnCreate() override;
    Rect Bounds() const override;
    void Paint(Painter& painter) override;

private:
    Optional<SpriteName> picture;
    const AtlasRegion* region = nullptr;
    std::shared_ptr<const AtlasRegion> textureRegion;   // keeps its texture alive

    PROPERTIES(Visual, picture, flipX, flipY, fill, fillAmount, tiled, scroll, keepAspect)
};

}   // namespace engine
