#pragma once

#include <set>

#include "game/battle/enemies/base_enemy.h"
#include "game/bosses/framework/hierarchy_state.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/clip.h"
#include "platform/base/log.h"
#include "platform/scene/tween.h"

class BossMovement;
class Gun;
class LaserBeam;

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
// A phase is a scope. When it ends, or the boss leaves, the behaviour's coroutines stop (and with them any LoopingSound),
// as do guns, lasers, warning lines, particles started by code and the tweens of MoveObject and Rotate, and its minions
// go. A boss from the pool starts with the pose, animator and guns of a new one.
class FightBehavior : public Component {
public:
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

    void OnCreate() override;
    void OnSpawn() override;
    void OnDisable() override;

protected:
    // Called when the fight begins. By default it swings from side to side and bobs.
    virtual void StartMoving();
    void AimGunsAtShip();
    void UseClips(const ClipSet& clips);
    // Fires after a warning line, with that sound while the beam burns.
    static void FireLaser(LaserBeam* laser, float warningTime, float duration, LoopingSound::Switch sound);
    // Spawns an enemy at the boss's position that dies when the phase ends. Returns null if there is no such prefab.
    BaseEnemy* SpawnMinion(const std::string& name, float health);
    // Ends everything that the phase started.
    void EndAttacks();
    // Stops the guns and the wave timer. In the last wave, also makes the ship invulnerable.
    void EndFight();

    // Checks that the hit boxes have unique names, and that there are phases and each names some of them.
    template <class Box, class Phase>
    void ValidatePhases(const std::vector<Phase>& phases, Reader& reader) const {
        std::set<std::string> boxes;
        for (const Box* box : GetNode()->GetAllInChildren<Box>()) {
            const std::string& name = box->GetNode()->name;
            if (!boxes.insert(name).second) reader.Error("two hit boxes are named \"" + name + "\"");
        }
        Reader::Scope scope(reader, "phases");
        if (phases.empty()) reader.Error("is required");
        for (size_t index = 0; index < phases.size(); ++index) {
            Reader::Scope phaseScope(reader, std::to_string(index + 1) + ".hitBoxNames");
            const std::vector<std::string>& names = phases[index].hitBoxNames;
            if (names.empty()) reader.Error("is required");
            for (auto name = names.begin(); name != names.end(); ++name) {
                if (!boxes.contains(*name)) reader.Error("there is no hit box \"" + *name + "\"");
                if (std::find(names.begin(), name, *name) != name) reader.Error("\"" + *name + "\" is listed twice");
            }
        }
    }
    // For names that come from code. Logs an error and returns null if there is no such hit box.
    template <class Box>
    Box* FindHitBox(const std::map<std::string, Box*, std::less<>>& boxes, const std::string& name) const {
        auto found = boxes.find(name);
        if (found != boxes.end()) return found->second;
        LogError(GetNode()->name + " has no hit box \"" + name + "\"");
        return nullptr;
    }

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
    PROPERTIES(Component)
};
