/*
 * Draws the button face for the depth it was last given. A disabled picture takes precedence, a
 * sprite at rest is painted as usual, and any other depth goes to PaintPressed. The owner moves
 * the node down by the same depth, so drawing raises the bottom edge by that amount to keep it in
 * place.
 */
#include "platform/ui/button_sprite.h"

#include "platform/graphics/regions.h"

namespace engine {

namespace {
constexpr float darkening = 0.22f;   // tint strength when fully pressed
// Equals pressedDepth in button.cpp, so that a fully pressed button gets exactly the full tint.
constexpr float fullPressDepth = 6;
}   // namespace

void ButtonSprite::Paint(Painter& painter) {
    const AtlasRegion* disabled = isDisabled && !disabledPicture.empty() ? FindRegion(disabledPicture, this) : nullptr;
    if (disabled)
        return painter.Draw(*disabled, {LocalRect().min + Vec2{0, pressDepth}, LocalRect().max + Vec2{0, pressDepth}});
    if (pressDepth == 0) return Sprite::Paint(painter);
    float depth = isDisabled ? 0 : std::clamp(pressDepth / fullPressDepth, 0.0f, 1.0f);
    // A flash that is already set, such as the grey of a disabled button, wins over the press
    // tint. At depth 3 the tint is 0.22 * 0.5 = 0.11.
    if (painter.tint.flash <= 0) {
        painter.tint.flash = darkening * depth;
        painter.tint.flashColor = pressColor;
    }
    PaintPressed(painter);
}

// A nine-slice with an extra row, so that only the lip is compressed.
void ButtonSprite::PaintPressed(Painter& painter) const {
    const AtlasRegion* region = FindRegion(PictureName(), this);
    if (!region) return;
    Rect bounds = Size() == Vec2{} ? region->bounds : LocalRect();
    Vec2 regionSize = region->bounds.Size();
    const AtlasRegion::Borders& borders = region->borders;

    // Slice lines as {texture coordinate from the left or top, local position}.
    float lower = std::max(borders.bottom, lip);
    // With min.y 0, lip 8 and depth 6, the lip spans 6 to 8, so 2 units remain of 8. The std::max
    // below keeps it from turning inside out when the depth exceeds the lip.
    float bottom = bounds.min.y + pressDepth, faceBottom = std::min(bounds.min.y + lip, bounds.max.y);
    std::array<Vec2, 4> columns{{{0, bounds.min.x},
                                 {borders.left / regionSize.x, bounds.min.x + borders.left},
                                 {1 - borders.right / regionSize.x, bounds.max.x - borders.right},
                                 {1, bounds.max.x}}};
    std::array<Vec2, 5> rows{{{0, bounds.max.y},
                              {borders.top / regionSize.y, bounds.max.y - borders.top},
                              {1 - lower / regionSize.y, bounds.min.y + lower},
                              {1 - lip / regionSize.y, std::max(faceBottom, bottom)},
                              {1, bottom}}};
    for (size_t row = 0; row + 1 < rows.size(); ++row) {
        std::array<Painter::StripVertex, 8> corners;
        for (size_t column = 0; column < columns.size(); ++column) {
            for (size_t edge = 0; edge < 2; ++edge) {
                // In both tables y is the position and x the texture coordinate. Upper and lower
                // vertices alternate, giving three quads per strip.
                corners[column * 2 + edge] = {{columns[column].y, rows[row + edge].y},
                                              {columns[column].x, rows[row + edge].x}};
            }
        }
        painter.DrawStrip(region, corners);
    }
}

COMPONENT(ButtonSprite)

}   // namespace engine
