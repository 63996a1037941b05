#pragma once

#include "platform/scene/template.h"
#include "platform/scene/time.h"

namespace engine {

// Owns the current scene's nodes and the persistent nodes, and runs the frame loop.
class Stage {
public:
    // Switches scenes at the end of this frame, first destroying all non-persistent nodes. Logs an error and returns
    // false if the scene doesn't exist.
    static bool LoadScene(std::string_view name);
    static const std::string& SceneName();

    // These search active nodes only.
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

    // Simulates one frame, 1/60 s.
    static void AdvanceFrame();
    // Draw renders the scene; EndFrame then resumes the coroutines that await EndOfFrame.
    static void Draw();
    static void EndFrame();

    // Broadcast application events to all active components.
    static void TellPaused(bool paused);
    static void TellFocus(bool focused);
    static void TellQuitting();

    // Destroys all nodes, including persistent ones, as if the game had just started.
    static void Clear();

    static Node* SceneRoot();
    static Node* KeptRoot();
    static size_t NodeCount();

    // Whether a physics step is running, and the latest step's number (from 1).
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
