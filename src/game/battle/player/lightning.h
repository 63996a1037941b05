#pragma once

#include "platform/collision/layers.h"
#include "platform/graphics/beam.h"

// One bolt of lightning, from one place to another. Half-way through it hits; then it goes back to the pool.
class Lightning : public Component {
public:
    // Where a bolt begins or ends: a thing, which it follows, or a fixed place.
    struct End {
        End() = default;
        End(Node* node) : node(node), place(node->Position()) {}
        End(Vec2 place) : place(place) {}
        Ref<Node> node;
        Vec2 place;   // where it was last
    };

    void StrikeOne(End source, End target) { ChainLightning(source, target, 1, true); }
    // Goes on to others near the target, up to so many strikes. One that isn't animated keeps its shape.
    void ChainLightning(End source, End target, int times, bool animate);
    void SetDamage(float damage) { this->damage = damage; }

    // Something on these layers near a place that lightning can jump to, and that it hasn't struck yet.
    static Node* NextTarget(Vec2 from, float range, Layers layers, const std::vector<Ref<Node>>& struck);

    void PhysicsStep() override;

private:
    Routine Strike(int times, bool animate);
    void Hit();
    void Follow();

    float damage = 0;
    float chainRange = 3;           // units
    float strikeTime = 0.24f;       // s that it is seen
    float nextStrikeDelay = 0.1f;   // s, until it strikes again or goes
    int rowCount = 3;               // shapes that it takes, one after the other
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
