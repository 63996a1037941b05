#pragma once

#include <vector>

#include "platform/graphics/visual.h"

namespace engine {

// Keeps all enabled visuals sorted, tracks which are in the camera's view, and draws them.
class View {
public:
    // All visuals on canvases, in draw order. The last one under a touch receives it.
    static std::vector<Visual*> OnCanvas();

    // Called once per frame.
    static void TellVisible();
    static void Draw();

    // Draw calls in the last frame.
    static int DrawCalls();

private:
    friend class Visual;
    friend class Group;
    friend class Node;

    static void Join(Visual& visual);
    static void Leave(Visual& visual);
    static void Take(Visual& visual);   // its bucket, or its group's list
    static void GiveUp(Visual& visual);
    static void SetSeen(Visual& visual, bool visible);
    static void CountSeen(Node* from, int change);
    static bool IsInView(const Visual& visual);
    // On entry the painter holds the enclosing group's tint.
    static void Paint(Visual& visual, Painter& painter);

    // Called by Node when the hierarchy changes. Each applies to the whole subtree.
    static void Departs(Node& node);   // before it is reparented
    static void Arrives(Node& node);
    static void Regroup(Node& node);   // a Group on it was enabled or disabled
    static void Reordered(Node& node);
};

}   // namespace engine
