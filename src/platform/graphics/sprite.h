#pragma once

#include "platform/graphics/atlas.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/visual.h"

namespace engine {

// A picture in the world or on the canvas.
class Sprite : public Visual {
public:
    // Without regard to case; an unknown one is told in the log and draws nothing.
    void SetPicture(std::string_view name);
    const std::string& PictureName() const { return picture; }

    bool flipX = false, flipY = false;
    Fill fill = Fill::Whole;
    float share = 1;           // of a filled one
    bool tiled = false;        // fills its room again and again
    Vec2 scroll;               // of a tiled one, pictures a second
    bool keepsShape = false;   // in its room, instead of filling it

    void Created() override;
    Box Bounds() const override;
    void Paint(Painter& painter) override;

private:
    std::string picture;
    const Picture* drawn = nullptr;

    AUTHORED(Visual, picture, flipX, flipY, fill, share, tiled, scroll, keepsShape)
};

}   // namespace engine
