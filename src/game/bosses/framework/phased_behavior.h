#pragma once

#include <set>

#include "game/bosses/framework/fight_behavior.h"
#include "platform/base/log.h"

// The sequence of phases that bosses and minibosses share. They differ in where a phase's health is kept: in the phase,
// or in each of its hit boxes.
template <class Phase, class Box>
class PhasedBehavior : public FightBehavior {
public:
    void StartBehavior() override {
        dead = false;
        AimGunsAtShip();
        EnterPhase(0);
        StartMoving();
    }
    // Starts the attacks of `currentPhase`.
    virtual void StartNewPhase() = 0;
    virtual void PhaseEnd() { EndAttacks(); }
    virtual void BossDie() = 0;

    void SetHitBoxInVulnerable(const std::string& hitBoxName, bool invulnerable) {
        if (Box* box = FindHitBox(hitBoxName)) box->invulnerable = invulnerable;
    }

    // Checks that the hit boxes have unique names, and that there are phases and each names some of them.
    void Validate(Reader& reader) const override {
        FightBehavior::Validate(reader);
        std::set<std::string> boxes;
        for (const Box* box : GetNode()->template GetAllInChildren<Box>()) {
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

    void OnCreate() override {
        FightBehavior::OnCreate();
        for (Box* box : GetNode()->template GetAllInChildren<Box>()) hitboxes.emplace(box->GetNode()->name, box);
    }

    void OnSpawn() override {
        FightBehavior::OnSpawn();
        currentPhase = nullptr;
        for (const Phase& phase : phases) {
            for (const auto& part : phase.damagedParts) part.Show(false);
        }
    }

protected:
    // Starts the next phase, or dies after the last.
    void FinishPhase() {
        ++currentPhaseIndex;
        PhaseEnd();
        if (currentPhaseIndex < std::ssize(phases)) EnterPhase(currentPhaseIndex);
        else BossDie();
    }

    // Waits for the phase's delay, which a positive argument replaces, and then lets its hit boxes take damage.
    Coroutine MakeVulnerable(float invulnerableDelay) {
        if (invulnerableDelay > 0) currentPhase->invulnerableHitBoxDelay = invulnerableDelay;
        co_await Seconds{currentPhase->invulnerableHitBoxDelay};
        for (const std::string& name : currentPhase->hitBoxNames) SetHitBoxInVulnerable(name, false);
    }

    // For names that come from code. Logs an error and returns null if there is no such hit box.
    Box* FindHitBox(const std::string& name) const {
        auto found = hitboxes.find(name);
        if (found != hitboxes.end()) return found->second;
        LogError(GetNode()->name + " has no hit box \"" + name + "\"");
        return nullptr;
    }

    std::map<std::string, Box*, std::less<>> hitboxes;   // all descendants, by node name
    std::vector<Phase> phases;
    Phase* currentPhase = nullptr;

private:
    void EnterPhase(int index) {
        currentPhaseIndex = index;
        currentPhase = &phases[static_cast<size_t>(index)];
        StartNewPhase();
    }

    PROPERTIES(FightBehavior, phases)
};
