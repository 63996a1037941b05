#pragma once

#include <unordered_map>

#include "harness/world.h"
#include "platform/collision/collider.h"

// Stays below what it can shoot, takes pickups that come near, and gets out of the way of what it sees coming, a moment
// late: it looks at the screen a few times a second.
class ModestPlayer {
public:
    static constexpr float look = 0.12f;   // s, from one to the next

    explicit ModestPlayer(World& world) : world(world) {}

    // Lets the game run, one look long.
    void Play();
    // What is next to the ship; when that is lost it has probably been its end.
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
