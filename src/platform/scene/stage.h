#pragma once

#include "platform/scene/template.h"
#include "platform/scene/time.h"

namespace engine {

// The running game: the scene's nodes, those kept across scenes, and the frame.
class Stage {
public:
    // Begins a scene at the end of this frame. Everything that isn't kept is destroyed first.
    // False, with a line in the log, when there is no such scene.
    static bool LoadScene(std::string_view name);
    static const std::string& SceneName();

    // Of active nodes only.
    static Node* Find(std::string_view nameOrPath);
    static std::vector<Node*> FindTagged(std::string_view tag);
    template <class Type>
    static Type* Find() {
        for (Node* root : {SceneRoot(), KeptRoot()}) {
            if (Type* found = root->GetBelow<Type>(Node::Which::Active)) return found;
        }
        return nullptr;
    }
    template <class Type>
    static std::vector<Type*> FindAll() {
        std::vector<Type*> found = SceneRoot()->AllBelow<Type>(Node::Which::Active);
        for (Type* kept : KeptRoot()->AllBelow<Type>(Node::Which::Active)) found.push_back(kept);
        return found;
    }

    // One sixtieth of a second.
    static void AdvanceFrame();
    // Draws what stands, then resumes what waits for the end of the frame.
    static void Draw();
    static void EndFrame();

    // The application's notices, passed on to all components.
    static void TellPaused(bool paused);
    static void TellFocus(bool focused);
    static void TellQuitting();

    // Takes everything down, kept nodes too. The next scene begins as on a new start.
    static void Clear();

    static Node* SceneRoot();
    static Node* KeptRoot();
    static size_t NodeCount();

    // A physics step is running; its number, from 1.
    static bool IsInStep();
    static uint32_t StepNumber();

private:
    friend class Component;
    friend class Node;
    static void Join(Component& component);
    static void Leave(Component& component);
    static void Bury(Node& node);
    static void Bury(Component& component);
    static void MovedInStep(Node& node);

    static void StartNew();
    static void Step();
    static void Run(Hook hook, void (Component::*call)());
    static void DestroyDoomed();
    static void ChangeScene();
};

}   // namespace engine
