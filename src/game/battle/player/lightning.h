#pragma once

#include "platform/collision/layers.h"
#include "platform/graphics/beam.h"

// One lightning bolt between two endpoints. It deals damage halfway through the strike, then returns to the pool.
class Lightning : public Component {
public:
    // One end of a bolt: a node to follow, or a fixed position.
    struct End {
        End() = default;
        End(Node* node) : node(node), place(node->Position()) {}
        End(Vec2 position) : place(position) {}
        Ref<Node> node;
        Vec2 place;   // last known world position
    };

    void StrikeOne(End source, End target) { ChainLightning(source, target, 1, true); }
    // Jumps on to targets nearby, for up to `times` strikes. Without `animate` each strike shows one random frame.
    void ChainLightning(End source, End target, int times, bool animate);
    void SetDamage(float damage) { this->damage = damage; }

    // Returns a random node on `layers` within `range` that is not in `struck`, or null.
    static Node* NextTarget(Vec2 from, float range, Layers layers, const std::vector<Ref<Node>>& struck);

    void PhysicsStep() override;

private:
    Routine Strike(int times, bool animate);
    void Hit();
    void Follow();

    float damage = 0;
    float chainRange = 3;           // units
    float strikeTime = 0.24f;       // s, how long a strike is visible
    float nextStrikeDelay = 0.1f;   // s until the next strike or despawn
    int rowCount = 3;               // number of animation frames
    std::string drawing = "Bullets/Ships/Lightning-";
    Layers enemyMask = "Enemy";
    Beam* lightning = nullptr;
    Node* hitEffect = nullptr;   // at the target

    End source, target;
    bool striking = false;
    std::vector<Ref<Node>> hitEnemies;
    CALLED(Hit)
    AUTHORED(Component, chainRange, strikeTime, nextStrikeDelay, rowCount, drawing, enemyMask, lightning, hitEffect)
};
