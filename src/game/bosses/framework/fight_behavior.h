#pragma once

#include "platform/scene/tween.h"

class BaseEnemy;
class BossMovement;
class Gun;

// Base of boss and miniboss AI: named guns, the phase index, and helpers to move and rotate parts.
class FightBehavior : public Component {
public:
    bool Dead() const { return dead; }
    int CurrentPhaseIndex() const { return currentPhaseIndex; }

    // The object snaps to the first point of the path.
    Tween MoveObject(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions = {},
                     TweenOptions options = {});
    Tween MoveObjectLocal(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions = {},
                          TweenOptions options = {});
    bool IsObjectMoving(const Node* object) const;

    // Points the object's down vector at an hour on a clock face.
    Tween RotateToHour(Node* object, int hour, float duration, TweenOptions options = {});
    Tween Rotate(Node* object, float clockwise, float duration, TweenOptions options = {});   // degrees
    // Points the object's down vector along `direction`, plus `offset` degrees clockwise.
    Tween RotateToCoordinate(Node* object, Vec2 direction, float offset, float duration, TweenOptions options = {});
    bool IsObjectRotating(const Node* object) const;

    // Returns a path from the level design, starting at the object's position.
    static std::vector<Vec2> PathFromOriginalPath(const std::string& pathName, const Node* object);
    // Returns the position in percent of the distance from the screen center to the right and top edges.
    static Vec2 GetObjCoordinate(const Node* object);

    Coroutine Shoot(std::string gunName);   // ends when the last bullet is fired
    bool GunIsShooting(const std::string& gunName) const;

    void OnCreate() override;

protected:
    // Stops the guns and the wave timer. In the last wave, also makes the ship invulnerable.
    void EndFight();
    // Plays a pooled effect and returns its duration in seconds.
    static float ShowEffect(const std::string& name, Vec2 position);

    bool dead = false;
    int currentPhaseIndex = 0;
    Animator* animator = nullptr;
    BossMovement* bossMovement = nullptr;
    BaseEnemy* baseEnemy = nullptr;
    std::map<std::string, Gun*, std::less<>> guns;   // all descendant guns, by node name

private:
    std::map<const Node*, Tween> movingObjects, rotatingObjects;
    PROPERTIES(Component)
};
