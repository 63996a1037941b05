#pragma once

#include <vector>

#include "platform/graphics/visual.h"

namespace engine {

// What the player sees: all visuals that are switched on, sorted, and which of them lie in the camera's view.
class View {
public:
    // What stands on the canvases, in the order in which it is drawn: the last one that a finger touches gets it.
    static std::vector<Visual*> OnCanvas();

    // Called by the frame.
    static void TellVisible();
    static void Draw();

    // How often the graphics processor was called for the last picture.
    static int DrawCalls();

private:
    friend class Visual;
    friend class Group;
    friend class Node;

    static void Join(Visual& visual);
    static void Leave(Visual& visual);
    static void Take(Visual& visual);   // into the list or group that draws it
    static void GiveUp(Visual& visual);
    static void SetSeen(Visual& visual, bool seen);
    static void CountSeen(Node* from, int change);
    static bool IsInView(const Visual& visual);
    // The ink is that of what it is a part of.
    static void Paint(Visual& visual, Painter& painter);

    // Of a node and all below it. The tree calls these.
    static void Departs(Node& node);   // it is about to get another parent
    static void Arrives(Node& node);
    static void Regroup(Node& node);   // a group of it has come or gone
    static void Reordered(Node& node);
};

}   // namespace engine
