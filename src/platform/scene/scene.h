#pragma once

#include "platform/scene/prefab.h"
#include "platform/scene/time.h"

namespace engine {

// Owns the current scene's nodes and the persistent nodes, and runs the frame loop.
class Scene {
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
        for (Node* root : {SceneRoot(), PersistentRoot()}) {
            if (Type* found = root->GetInChildren<Type>(Node::Filter::Active)) return found;
        }
        return nullptr;
    }
    template <class Type>
    static std::vector<Type*> FindAll() {
        std::vector<Type*> found = SceneRoot()->GetAllInChildren<Type>(Node::Filter::Active);
        for (Type* kept : PersistentRoot()->GetAllInChildren<Type>(Node::Filter::Active)) found.push_back(kept);
        return found;
    }

    // Simulates one frame, 1/60 s.
    static void AdvanceFrame();
    // Draw renders the scene; EndFrame then resumes the coroutines that await EndOfFrame.
    static void Draw();
    static void EndFrame();

    // Broadcast application events to all active components.
    static void NotifyPause(bool paused);
    static void NotifyFocus(bool focused);
    static void NotifyQuit();

    // Destroys all nodes, including persistent ones, and resets the clocks, as if the game had just started.
    static void Clear();

    static Node* SceneRoot();
    static Node* PersistentRoot();
    static size_t NodeCount();

    // Whether a physics step is running, and the latest step's number (from 1).
    static bool IsInStep();
    static uint32_t StepNumber();

private:
    friend class Component;
    friend class Node;
    static void RegisterHooks(Component& component);
    static void UnregisterHooks(Component& component);
    static void QueueDestroy(Node& node);
    static void QueueDestroy(Component& component);
    static void MovedInStep(Node& node);

    static void StartPending();
    static void Step();
    static void RunHook(Hook hook, void (Component::*call)());
    static void DestroyPending();
    static void ChangeScene();
};

}   // namespace engine
