#include "platform/graphics/painter.h"

void Painter::Draw(const Picture&, Box, Fill, float) {}
void Painter::DrawTiled(const Picture&, Box, Vec2) {}
void Painter::DrawText(const TextLayout&, Vec2) {}
void Painter::FillBox(Box) {}
void Painter::FillCircle(Vec2, float) {}
void Painter::DrawLine(Vec2, Vec2, float) {}
void Painter::DrawStrip(const Picture*, std::span<const Corner>) {}
