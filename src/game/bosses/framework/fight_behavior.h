#pragma once

#include "platform/scene/tween.h"

class BaseEnemy;
class BossMovement;
class Gun;

// What the brains of bosses and minibosses have in common: named guns, the way from phase to phase, and how parts are
// moved and turned.
class FightBehavior : public Component {
public:
    bool Dead() const { return dead; }
    int CurrentPhaseIndex() const { return currentPhaseIndex; }

    // The object is put on the first point at once.
    Tween MoveObject(Node* object, std::vector<Vec2> path, float duration, Way way = {}, Tweening how = {});
    Tween MoveObjectLocal(Node* object, std::vector<Vec2> path, float duration, Way way = {}, Tweening how = {});
    bool IsObjectMoving(const Node* object) const;

    // The underside points at an hour of a clock face.
    Tween RotateToHour(Node* object, int hour, float duration, Tweening how = {});
    Tween Rotate(Node* object, float clockwise, float duration, Tweening how = {});   // degrees
    // The underside points along the direction, then so many degrees further clockwise.
    Tween RotateToCoordinate(Node* object, Vec2 direction, float offset, float duration, Tweening how = {});
    bool IsObjectRotating(const Node* object) const;

    // A way of the level design, from where the object is now.
    static std::vector<Vec2> PathFromOriginalPath(const std::string& pathName, const Node* object);
    // In percent of the way from the middle of the screen to its right and upper edge.
    static Vec2 GetObjCoordinate(const Node* object);

    Routine Shoot(std::string gunName);   // until the last bullet is out
    bool GunIsShooting(const std::string& gunName) const;

    void Created() override;

protected:
    // Guns and the wave's clock stop; after the last wave nothing can harm the ship any more.
    void EndFight();
    // From the pool, and back when it is over. Gives its seconds.
    static float ShowEffect(const std::string& name, Vec2 position);

    bool dead = false;
    int currentPhaseIndex = 0;
    Animator* animator = nullptr;
    BossMovement* bossMovement = nullptr;
    BaseEnemy* baseEnemy = nullptr;
    std::map<std::string, Gun*, std::less<>> guns;   // all below, by the names of their nodes

private:
    std::map<const Node*, Tween> movingObjects, rotatingObjects;
    AUTHORED(Component)
};
