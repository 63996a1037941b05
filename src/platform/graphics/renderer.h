#pragma once

#include <vector>

#include "platform/graphics/visual.h"

namespace engine {

// Keeps all enabled visuals sorted, tracks which are in the camera's view, and draws them.
class Renderer {
public:
    // All visuals on canvases, in draw order. The last one under a touch receives it.
    static std::vector<Visual*> CanvasVisuals();

    // Called once per frame.
    static void UpdateVisibility();
    static void Draw();

private:
    friend class Visual;
    friend class Group;
    friend class Node;

    static void Register(Visual& visual);
    static void Unregister(Visual& visual);
    static void AddToDrawList(Visual& visual);   // its bucket, or its group's list
    static void RemoveFromDrawList(Visual& visual);
    static void SetVisible(Visual& visual, bool visible);
    static void AdjustVisibleCount(Node* from, int change);
    static bool IsInView(const Visual& visual);
    // On entry the painter holds the enclosing group's tint.
    static void Paint(Visual& visual, Painter& painter);

    // Called by Node when the hierarchy changes. Each applies to the whole subtree.
    static void OnDetach(Node& node);   // before it is reparented
    static void OnAttach(Node& node);
    static void Regroup(Node& node);   // a Group on it was enabled or disabled
    static void OnReorder(Node& node);
};

}   // namespace engine
