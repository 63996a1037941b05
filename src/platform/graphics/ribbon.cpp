/*
 * Turns a polyline into triangle strips. SideAt gives the offset to the edge at each point, and
 * Draw walks the segments, adds two vertices per point and hands the strip to the painter. With a
 * tiled texture it cuts the strip at each tile's end and draws the tiles one by one.
 */
#include "platform/graphics/ribbon.h"

namespace engine {

namespace {

// Offset from a point to the ribbon's edge. Bends get a mitre join.
Vec2 SideAt(std::span<const Ribbon::Point> points, size_t index) {
    Vec2 here = points[index].position;
    Vec2 before = index > 0 ? (here - points[index - 1].position).Normalized() : Vec2{};
    Vec2 after = index + 1 < points.size() ? (points[index + 1].position - here).Normalized() : Vec2{};
    Vec2 along = (before + after).Normalized();
    // Dividing by the cosine of half the turn keeps the width constant through a bend: a
    // right-angled turn has 0.71, so the offset grows 1.41 times. The floor of 0.4 limits spikes
    // at sharp turns to 2.5 times.
    float bend = before == Vec2{} || after == Vec2{} ? 1 : std::max(Dot(along, after), 0.4f);
    return Vec2{-along.y, along.x} * (points[index].width / 2 / bend);
}

}   // namespace

void Ribbon::Draw(Painter& painter, std::span<const Point> points) const {
    if (points.size() < 2) return;
    float total = 0, widest = 0;
    for (size_t index = 1; index < points.size(); ++index)
        total += Distance(points[index - 1].position, points[index].position);
    for (const Point& point : points) widest = std::max(widest, point.width);
    if (total <= 0) return;
    float length = region && tileLength > 0 ? tileLength : total;

    // Antialiasing needs an extra half pixel on each side.
    float edge = region || soft ? 0 : 1 / std::max(painter.PixelsPerUnit(), 1e-6f);
    // Shared by all calls to save allocations, so each strip has to be drawn and cleared before
    // the next begins.
    static std::vector<Painter::StripVertex> vertices;
    vertices.clear();
    // `along` is in tiles, starting at the texture's bottom edge.
    auto add = [&](const Point& point, Vec2 side, float along) {
        if (point.width > 0) side *= 1 + edge / point.width;
        if (region) {
            vertices.push_back({point.position + side, {0, 1 - along}, point.color});
            vertices.push_back({point.position - side, {1, 1 - along}, point.color});
        } else {
            vertices.push_back({point.position + side, {along, 0}, point.color});
            vertices.push_back({point.position - side, {along, 1}, point.color});
        }
    };
    auto draw = [&] {
        if (region) painter.DrawStrip(region, vertices);
        else painter.DrawRibbon(vertices, soft ? 0 : widest);
        vertices.clear();
    };

    // A scroll of 0.25 starts at 0.75, so only the last quarter of the first tile shows.
    float start = region && tileLength > 0 ? std::ceil(scroll) - scroll : 0;   // part of the first tile that is cut off
    float along = start;
    Vec2 side = SideAt(points, 0);
    add(points[0], side, along);
    for (size_t index = 1; index < points.size(); ++index) {
        const Point &from = points[index - 1], &to = points[index];
        Vec2 nextSide = SideAt(points, index);
        float segment = Distance(from.position, to.position) / length, done = 0;
        // Atlas regions cannot wrap, so start a new strip for each tile.
        while (region && tileLength > 0 && along + (segment - done) > 1.0001f) {
            // From 0.75, a segment of 2 tiles is cut at 0.25 and 1.25, which leaves 0.75 for after
            // the loop. A segment without length never gets here, so the division holds.
            done += 1 - along;
            float t = done / segment;
            Point end{Lerp(from.position, to.position, t), Lerp(from.width, to.width, t),
                      Lerp(from.color, to.color, t)};
            Vec2 endSide = Lerp(side, nextSide, t);
            add(end, endSide, 1);
            draw();
            along = 0;
            // Repeats the same two corners at the start of the next tile, so the strips meet
            // without a gap.
            add(end, endSide, 0);
        }
        along += segment - done;
        add(to, nextSide, std::min(along, 1.0f));
        side = nextSide;
    }
    draw();
}

}   // namespace engine
