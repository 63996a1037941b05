#include "platform/ui/plate.h"

#include "platform/graphics/pictures.h"

namespace engine {

namespace {
constexpr float darkening = 0.22f;   // tint strength when fully pressed
constexpr float fullPressDepth = 6;
}   // namespace

void Plate::Paint(Painter& painter) {
    const Picture* disabled = isOff && !offPicture.empty() ? FindPicture(offPicture, this) : nullptr;
    if (disabled) return painter.Draw(*disabled, {Room().min + Vec2{0, sunk}, Room().max + Vec2{0, sunk}});
    if (sunk == 0) return Sprite::Paint(painter);
    float depth = isOff ? 0 : std::clamp(sunk / fullPressDepth, 0.0f, 1.0f);
    if (painter.ink.flash <= 0) {
        painter.ink.flash = darkening * depth;
        painter.ink.flashColor = pressColor;
    }
    PaintSunk(painter);
}

// A nine-slice with an extra row, so that only the lip is compressed.
void Plate::PaintSunk(Painter& painter) const {
    const Picture* region = FindPicture(PictureName(), this);
    if (!region) return;
    Box bounds = Size() == Vec2{} ? region->bounds : Room();
    Vec2 regionSize = region->bounds.Size();
    const Picture::Borders& borders = region->borders;

    // Slice lines as {texture coordinate from the left or top, local position}.
    float lower = std::max(borders.bottom, lip);
    float bottom = bounds.min.y + sunk, faceBottom = std::min(bounds.min.y + lip, bounds.max.y);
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
        std::array<Painter::Corner, 8> corners;
        for (size_t column = 0; column < columns.size(); ++column) {
            for (size_t edge = 0; edge < 2; ++edge) {
                corners[column * 2 + edge] = {{columns[column].y, rows[row + edge].y},
                                              {columns[column].x, rows[row + edge].x}};
            }
        }
        painter.DrawStrip(region, corners);
    }
}

COMPONENT(Plate)

}   // namespace engine
