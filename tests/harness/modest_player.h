#pragma once

#include <unordered_map>

#include "harness/world.h"
#include "platform/collision/collider.h"

// A bot of average skill. It stays below its targets, collects nearby pickups and dodges threats. It scans the screen
// only a few times per second, so it reacts slightly late.
class ModestPlayer {
public:
    static constexpr float look = 0.12f;   // seconds between scans

    explicit ModestPlayer(World& world) : world(world) {}

    // Runs the game for one scan interval.
    void Play();
    // Describes a hostile object next to the ship: after a death, the likely cause.
    static std::string Nearest();

private:
    struct Threat {
        Vec2 place, speed;   // units, units/s
        float radius;
    };
    std::vector<Threat> Look();
    static Vec2 Choose(const std::vector<Threat>& threats);
    static float Danger(Vec2 target, const std::vector<Threat>& threats);

    World& world;
    std::unordered_map<const Collider*, Vec2> seen;
    Vec2 hand, plan;
    bool isDown = false;
};
