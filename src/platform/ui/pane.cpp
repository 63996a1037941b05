#include "platform/ui/pane.h"

#include "platform/graphics/painter.h"

void Pane::Paint(Painter& painter) {
    if (alpha > 0) painter.FillBox(Room());
}

COMPONENT(Pane)
