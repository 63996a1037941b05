#include "platform/graphics/band.h"

namespace engine {

namespace {

// Across the way, half as long as the band is wide there. At a bend it points to where both sides' edges meet.
Vec2 SideAt(std::span<const Band::Joint> joints, size_t index) {
    Vec2 here = joints[index].place;
    Vec2 before = index > 0 ? (here - joints[index - 1].place).Normalized() : Vec2{};
    Vec2 after = index + 1 < joints.size() ? (joints[index + 1].place - here).Normalized() : Vec2{};
    Vec2 along = (before + after).Normalized();
    float bend = before == Vec2{} || after == Vec2{} ? 1 : std::max(Dot(along, after), 0.4f);
    return Vec2{-along.y, along.x} * (joints[index].width / 2 / bend);
}

}   // namespace

void Band::Draw(Painter& painter, std::span<const Joint> joints) const {
    if (joints.size() < 2) return;
    float total = 0, widest = 0;
    for (size_t index = 1; index < joints.size(); ++index)
        total += Distance(joints[index - 1].place, joints[index].place);
    for (const Joint& joint : joints) widest = std::max(widest, joint.width);
    if (total <= 0) return;
    float length = picture && tile > 0 ? tile : total;

    // Smooth edges need half a pixel beyond the band.
    float edge = picture || soft ? 0 : 1 / std::max(painter.PixelsPerUnit(), 1e-6f);
    static std::vector<Painter::Corner> corners;
    corners.clear();
    // `along` counts in pictures; the first one begins at its lower edge.
    auto add = [&](const Joint& joint, Vec2 side, float along) {
        if (joint.width > 0) side *= 1 + edge / joint.width;
        if (picture) {
            corners.push_back({joint.place + side, {0, 1 - along}, joint.color});
            corners.push_back({joint.place - side, {1, 1 - along}, joint.color});
        } else {
            corners.push_back({joint.place + side, {along, 0}, joint.color});
            corners.push_back({joint.place - side, {along, 1}, joint.color});
        }
    };
    auto draw = [&] {
        if (picture) painter.DrawStrip(picture, corners);
        else painter.DrawBand(corners, soft ? 0 : widest);
        corners.clear();
    };

    float start =
        picture && tile > 0 ? std::ceil(moved) - moved : 0;   // of the first picture, what lies before the band
    float along = start;
    Vec2 side = SideAt(joints, 0);
    add(joints[0], side, along);
    for (size_t index = 1; index < joints.size(); ++index) {
        const Joint &from = joints[index - 1], &to = joints[index];
        Vec2 nextSide = SideAt(joints, index);
        float piece = Distance(from.place, to.place) / length, done = 0;
        // At each picture's end the next one begins.
        while (picture && tile > 0 && along + (piece - done) > 1.0001f) {
            done += 1 - along;
            float share = done / piece;
            Joint end{Mix(from.place, to.place, share), Mix(from.width, to.width, share),
                      Mix(from.color, to.color, share)};
            Vec2 endSide = Mix(side, nextSide, share);
            add(end, endSide, 1);
            draw();
            along = 0;
            add(end, endSide, 0);
        }
        along += piece - done;
        add(to, nextSide, std::min(along, 1.0f));
        side = nextSide;
    }
    draw();
}

}   // namespace engine
