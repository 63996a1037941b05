#include "battle/span.h"

void Span::Lay(Vec2 from, Vec2 to) {
    GetNode()->SetPosition(from);
    GetNode()->SetRotation((to - from).Angle() - 90);
    SetRoom({{-width / 2, 0}, {width / 2, Distance(from, to)}});
}

COMPONENT(Span)
