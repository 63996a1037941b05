#include "platform/ui/pane.h"

#include "platform/graphics/painter.h"

namespace engine {

void Pane::Paint(Painter& painter) {
    if (alpha > 0) painter.FillBox(Room());
}

COMPONENT(Pane)

}   // namespace engine
