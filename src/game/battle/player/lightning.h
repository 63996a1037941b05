#pragma once

#include "platform/collision/layers.h"
#include "platform/graphics/beam.h"

// One lightning bolt between two endpoints. It deals damage halfway through the strike, then returns to the pool.
class Lightning : public Component {
public:
    // One end of a bolt: a node to follow, or a fixed position.
    struct Endpoint {
        Endpoint() = default;
        Endpoint(Node* node) : node(node), position(node->WorldPosition()) {}
        Endpoint(Vec2 position) : position(position) {}
        Ref<Node> node;
        Vec2 position;   // last known world position
    };

    void StrikeOne(Endpoint source, Endpoint target) { ChainLightning(source, target, 1, true); }
    // Jumps on to targets nearby, for up to `times` strikes. Without `animate` each strike shows one random frame.
    void ChainLightning(Endpoint source, Endpoint target, int times, bool animate);
    void SetDamage(float damage) { this->damage = damage; }

    // Returns a random node on `layers` within `range` that is not in `struck`, or null.
    static Node* NextTarget(Vec2 from, float range, LayerMask layers, const std::vector<Ref<Node>>& struck);

    void FixedUpdate() override;

private:
    Coroutine Strike(int times, bool animate);
    void Hit();
    void UpdateEndpoints();

    float damage = 0;
    float chainRange = 3;           // units
    float strikeTime = 0.24f;       // s, how long a strike is visible
    float nextStrikeDelay = 0.1f;   // s until the next strike or despawn
    int rowCount = 3;               // number of animation frames
    std::string drawing = "Bullets/Ships/Lightning-";
    LayerMask enemyMask = "Enemy";
    Beam* lightning = nullptr;
    Node* hitEffect = nullptr;   // at the target

    Endpoint source, target;
    bool striking = false;
    std::vector<Ref<Node>> hitEnemies;
    METHODS(Hit)
    PROPERTIES(Component, chainRange, strikeTime, nextStrikeDelay, rowCount, drawing, enemyMask, lightning, hitEffect)
};
