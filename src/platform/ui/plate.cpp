#include "platform/ui/plate.h"

#include "platform/graphics/pictures.h"

namespace engine {

namespace {
constexpr float darkening = 0.22f;   // of a face that is down
constexpr float fullSink = 6;
}   // namespace

void Plate::Paint(Painter& painter) {
    const Picture* off = isOff && !offPicture.empty() ? FindPicture(offPicture, this) : nullptr;
    if (off) return painter.Draw(*off, {Room().min + Vec2{0, sunk}, Room().max + Vec2{0, sunk}});
    if (sunk == 0) return Sprite::Paint(painter);
    float depth = isOff ? 0 : std::clamp(sunk / fullSink, 0.0f, 1.0f);
    if (painter.ink.flash <= 0) {
        painter.ink.flash = darkening * depth;
        painter.ink.flashColor = pressColor;
    }
    PaintSunk(painter);
}

// Row by row, since the lip alone is squeezed.
void Plate::PaintSunk(Painter& painter) const {
    const Picture* picture = FindPicture(PictureName(), this);
    if (!picture) return;
    Box box = Size() == Vec2{} ? picture->bounds : Room();
    Vec2 own = picture->bounds.Size();
    const Picture::Borders& borders = picture->borders;

    // What of the picture, counted from its left and its top, stands where.
    float lower = std::max(borders.bottom, lip);
    float foot = box.min.y + sunk, faceFoot = std::min(box.min.y + lip, box.max.y);
    std::array<Vec2, 4> columns{{{0, box.min.x},
                                 {borders.left / own.x, box.min.x + borders.left},
                                 {1 - borders.right / own.x, box.max.x - borders.right},
                                 {1, box.max.x}}};
    std::array<Vec2, 5> rows{{{0, box.max.y},
                              {borders.top / own.y, box.max.y - borders.top},
                              {1 - lower / own.y, box.min.y + lower},
                              {1 - lip / own.y, std::max(faceFoot, foot)},
                              {1, foot}}};
    for (size_t row = 0; row + 1 < rows.size(); ++row) {
        std::array<Painter::Corner, 8> corners;
        for (size_t column = 0; column < columns.size(); ++column) {
            for (size_t edge = 0; edge < 2; ++edge) {
                corners[column * 2 + edge] = {{columns[column].y, rows[row + edge].y},
                                              {columns[column].x, rows[row + edge].x}};
            }
        }
        painter.DrawStrip(picture, corners);
    }
}

COMPONENT(Plate)

}   // namespace engine
