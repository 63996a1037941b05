#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/bosses/framework/hierarchy_state.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/clip.h"
#include "platform/scene/tween.h"

class BossMovement;
class Gun;
class LaserBeam;
struct DifficultScaling;

// Replaces an animator's clips by name, usually for one phase. In a prefab:
//
//     "damagedClips": [{ "name": "Idle", "clip": "Bosses/Roach/IdleDamaged" }]
struct ClipOverride {
    std::string name;
    const Clip* clip = nullptr;
    RECORD(name, clip)
};
using ClipSet = std::vector<ClipOverride>;

// Base of boss and miniboss AI: guns, minions, the phase index, and helpers to move and rotate parts.
//
// A phase is a scope. When it ends, or the boss leaves, the behaviour's coroutines and tweens stop (and with them any
// LoopingSound), as do guns, lasers, warning lines, particles started by code and the tweens of MoveObject and Rotate,
// and its waiting minions go. A boss from the pool starts with the pose, animator and guns of a new one.
class FightBehavior : public Component {
public:
    // Called when its wave starts, while it flies in. Makes the hit boxes solid but invulnerable.
    virtual void SpawnBoss() = 0;
    // Both are called when it has arrived, in this order.
    virtual void SetBossScaling(const DifficultScaling&, float /*difficulty*/) {}
    virtual void StartBehavior() = 0;

    bool Dead() const { return dead; }
    int CurrentPhaseIndex() const { return currentPhaseIndex; }

    // An object has one move and one rotation at a time: a new one replaces it. Both stop where they are at the end of
    // the phase, without calling `onComplete`.

    // The object snaps to the first point of the path.
    Tween MoveObject(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions = {},
                     TweenOptions options = {});
    Tween MoveObjectLocal(Node* object, std::vector<Vec2> path, float duration, PathOptions pathOptions = {},
                          TweenOptions options = {});
    bool IsObjectMoving(const Node* object) const;

    Tween RotateTo(Node* object, float localRotation, float duration, TweenOptions options = {});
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

    static Coroutine Shoot(Gun* gun);   // ends when the last bullet is fired
    static bool GunIsShooting(const Gun* gun);

    void Validate(Reader& reader) const override;
    void OnCreate() override;
    void OnSpawn() override;
    void OnDisable() override;

protected:
    Vec2 Position() const { return GetNode()->WorldPosition(); }
    Vec2 ToShip() const;   // not normalized

    // Called when the fight begins. By default it swings from side to side and bobs.
    virtual void StartMoving();
    void AimGunsAtShip();
    void UseClips(const ClipSet& clips);
    // Fires after a warning line, with that sound while the beam burns.
    static void FireLaser(LaserBeam* laser, float warningTime, float duration, LoopingSound::Switch sound);
    // Spawns an enemy at the boss's position. It dies when the phase ends, unless it is diving then. Returns null if
    // there is no such prefab.
    BaseEnemy* SpawnMinion(const std::string& name, float health);
    // Ends everything that the phase started.
    void EndAttacks();
    // Throws out fragments and smoke in the colours of its hull. A miniboss's final explosion has size 1.
    void ThrowDebris(float size = 1) const;
    // The same for its final explosion, which also throws out its smaller parts.
    void BreakApart(float size = 1) const;
    // Stops the guns and the wave timer. In the last wave, also makes the ship invulnerable.
    void EndFight();

    bool dead = false;
    int currentPhaseIndex = 0;
    Animator* animator = nullptr;
    BossMovement* bossMovement = nullptr;
    BaseEnemy* baseEnemy = nullptr;
    std::vector<Gun*> guns;   // all descendants; subclasses refer to single guns with Gun* properties

private:
    void StopWeapons();
    void StopPartTweens();

    std::optional<HierarchyState> initialState;   // at the first spawn
    std::vector<Ref<BaseEnemy>> minions;
    std::map<const Node*, Tween> movingObjects, rotatingObjects;
    std::vector<Color> hullColors = std::vector(3, Color{0.7f, 0.68f, 0.75f});   // of its debris, the main one first
    PROPERTIES(Component, hullColors)
};
