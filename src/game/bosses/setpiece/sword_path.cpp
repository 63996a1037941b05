/*
 * Lays out a thrust as straight legs, then maps a distance along them to a point; the jumps
 * between legs count for nothing.
 */
#include "game/bosses/setpiece/sword_path.h"

SwordPath::SwordPath(const Thrust& thrust, Random& random) {
    SwordSegment leg{thrust.start, thrust.direction};
    for (int stepsLeft = thrust.steps;;) {
        do {
            // Each leg gets at least one step. With 6 steps and an exit after the fourth, 2 remain
            // for the next leg.
            leg.segmentLength += thrust.spacing;
        } while (--stepsLeft > 0 && thrust.bounds.Contains(leg.EndPoint()));
        segments.push_back(leg);
        if (stepsLeft <= 1) return;   // a single step wouldn't show
        const float exitX = leg.EndPoint().x, reach = std::abs(thrust.target.x - exitX);
        const Vec2 start{exitX + random.Float(-reach, reach), thrust.bounds.min.y - thrust.spacing / 2};
        leg = {start, (thrust.target - start).Normalized()};
    }
}

SwordPath::Point SwordPath::At(float distance) const {
    size_t index = 0;
    // A distance past the end runs on along the last leg.
    while (index + 1 < segments.size() && distance > segments[index].segmentLength)
        distance -= segments[index++].segmentLength;
    const SwordSegment& leg = segments[index];
    return {leg.startPoint + leg.direction * distance, leg.direction, index};
}

float SwordPath::Length() const {
    float length = 0;
    for (const SwordSegment& leg : segments) length += leg.segmentLength;
    return length;
}
