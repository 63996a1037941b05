#pragma once

#include "platform/scene/node.h"

// What a pooled node knows of its pool: where its home is, and all the parts that it was made of.
class Pooled : public Component {
public:
    // It stands at home and waits for its next use.
    bool IsWaiting() const { return waiting; }
    // The one way back. Does nothing when it is there already.
    void GoHome();

    void Disabled() override;

private:
    friend class Pooling;

    struct Part {
        Node* node;
        Ref<Node> alive;        // none when somebody has destroyed it
        size_t parent, index;   // of its parent in the list; its own among that one's children
        Vec2 place, scale;
        float turn;
    };
    void Remember(Node* node, size_t parent);
    void CallPartsHome();
    bool IsWhole() const;

    Node* home = nullptr;
    bool waiting = true;
    bool goesHomeWhenOff = false;   // shots and effects: nobody gives back those that switch themselves off
    std::vector<Part> parts;        // the node itself is the first
    AUTHORED(Component)
};
