/*
 * Fills the layout rect, and skips the draw at zero alpha.
 */
#include "platform/ui/color_rect.h"

#include "platform/graphics/painter.h"

namespace engine {

void ColorRect::Paint(Painter& painter) {
    if (alpha > 0) painter.FillRect(LocalRect());
}

COMPONENT(ColorRect)

}   // namespace engine
