#include "platform/graphics/group.h"

#include "platform/graphics/camera.h"

void Canvas::Created() {
    GetNode()->SetPlace({});
    GetNode()->SetScale(1 / canvasUnits);
}

void Mask::Created() {
    if (size != Vec2{}) room = {size * -0.5f, size * 0.5f};
}

COMPONENT(Group)
COMPONENT(Canvas)
COMPONENT(Mask)
