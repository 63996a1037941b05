#include "platform/graphics/painter.h"
#include "platform/graphics/visual.h"

// Golden light behind a reward or a victory, to be turned slowly. A picture of it would cover twice the area, and take
// several times as long to draw without a graphics card.
class Rays : public Visual {
public:
    Rays() { pressable = false; }
    Rect Bounds() const override { return Rect{}.Expanded(radius); }

    void Paint(Painter& painter) override {
        constexpr float edges[][2] = {{-8, 8},    {24, 34},   {43, 56},   {69, 85},   {99, 111},
                                      {121, 131}, {148, 163}, {174, 189}, {197, 208}, {229, 240},
                                      {249, 264}, {274, 288}, {307, 317}, {326, 338}};   // degrees
        constexpr Color gold{1, 0.81f, 0.32f, 0.62f};
        constexpr float softCenter = 24;   // pixels; makes the edges one to two pixels soft
        const float start = softCenter / std::max(painter.PixelsPerUnit(), softCenter / radius);
        for (auto [from, to] : edges) {
            auto at = [&](float distance, float angle, float alpha) {
                return Painter::StripVertex{FromAngle(angle) * distance, {}, gold.WithAlpha(alpha)};
            };
            const auto light = at(start, (from + to) / 2, gold.alpha * (1 - start / radius)), center = at(0, 0, 0);
            const auto left = at(radius, to, 0), right = at(radius, from, 0);
            const Painter::StripVertex strip[] = {center, right, light, right, light, left, center, left};
            painter.DrawStrip(nullptr, strip);
        }
    }

private:
    static constexpr float radius = 360;   // canvas units
    PROPERTIES(Visual)
};
COMPONENT(Rays)
