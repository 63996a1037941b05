#pragma once

#include <unordered_map>

#include "harness/world.h"
#include "platform/collision/collider.h"

// A scripted player. It stays below its targets, collects nearby pickups and dodges threats. It scans the screen only a
// few times per second, so it reacts late. It reads colliders, so people do worse than a bot with their reaction time.
class Bot {
public:
    struct Skill {
        float scanInterval;   // s
        bool aims;
    };
    static constexpr float scanInterval = 0.12f;   // s, of the modest player
    static constexpr Skill modest{scanInterval, true};
    static constexpr Skill slow{0.3f, true};               // the measure of fairness
    static constexpr Skill aimless{scanInterval, false};   // only dodges and collects

    explicit Bot(World& world, Skill skill = modest) : world(world), skill(skill) {}

    // Runs the game for one scan interval of its skill.
    void Play();
    // The name of what was closest to the ship while it lived: after a death, the likely cause.
    const std::string& NearestThreat() const { return nearestThreat; }

private:
    // A circle, or a capsule that extends by `reach` to both sides of its position.
    struct Threat {
        const Node* source;
        Vec2 position, velocity;   // units, units/s
        float radius;
        Vec2 reach = {};

        // The free distance to a ship at `ship`, `time` seconds from now.
        float Gap(Vec2 ship, float time) const;
    };
    struct Sighting {
        Ref<Collider> collider;   // null once it has been through the pool
        Vec2 position;
    };
    std::vector<Threat> Scan();
    Vec2 ChooseTarget(const std::vector<Threat>& threats) const;
    static float Danger(Vec2 target, const std::vector<Threat>& threats);

    World& world;
    const Skill skill;
    std::unordered_map<const Collider*, Sighting> lastSightings;
    Vec2 finger, fingerTarget;
    std::string nearestThreat;
    bool isDown = false;
};
