#pragma once

#include "game/battle/player/flare.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/particles.h"

// The Corvus's double. It unfolds and spins up, then ricochets around the screen, cutting through enemies and shots.
class CorvusClone : public Flare {
public:
    void Launch(float damage, float speed, Node* motherShip);
    void Disappear();

private:
    void Update() override;
    void OnContactBegin(const Contact& contact) override { Strike(*contact.other, flareExplodeName); }
    Coroutine CloneReady(Ref<Node> motherShip);
    void Bounce();
    Vec2 DirectionTo(const Node& enemy) const;

    struct State {
        float moveSpeed = 0;     // units/s
        float rotateSpeed = 0;   // of the wings, degrees/s
        int bounces = 0;
        double nextBounceTime = 0;   // touching an edge before this doesn't count
        CoroutineHandle gettingReady;
    } state;

    Node *cloneObj = nullptr, *wings = nullptr;
    std::vector<Vec2> wingPositions;   // of the children of `wings`, unfolded
    Particles* smoke = nullptr;
    PROPERTIES(Flare, cloneObj, wings, wingPositions, smoke)
};
