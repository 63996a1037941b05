#pragma once

#include <unordered_map>

#include "harness/world.h"
#include "platform/collision/collider.h"

// A bot of average skill. It stays below its targets, collects nearby pickups and dodges threats. It scans the screen
// only a few times per second, so it reacts slightly late.
class Bot {
public:
    static constexpr float scanInterval = 0.12f;   // seconds between scans

    explicit Bot(World& world) : world(world) {}

    // Runs the game for one scan interval.
    void Play();
    // Describes a hostile object next to the ship: after a death, the likely cause.
    static std::string DescribeNearestThreat();

private:
    struct Threat {
        Vec2 position, velocity;   // units, units/s
        float radius;
    };
    std::vector<Threat> Scan();
    static Vec2 ChooseTarget(const std::vector<Threat>& threats);
    static float Danger(Vec2 target, const std::vector<Threat>& threats);

    World& world;
    std::unordered_map<const Collider*, Vec2> lastPositions;
    Vec2 finger, fingerTarget;
    bool isDown = false;
};
