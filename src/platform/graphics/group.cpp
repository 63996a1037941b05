#include "platform/graphics/group.h"

#include "platform/graphics/camera.h"

void Canvas::Created() {
    GetNode()->SetPlace({});
    GetNode()->SetScale(1 / canvasUnits);
}

void Group::Paint(Painter&) {}
void Mask::Paint(Painter&) {}

COMPONENT(Group)
COMPONENT(Canvas)
COMPONENT(Mask)
