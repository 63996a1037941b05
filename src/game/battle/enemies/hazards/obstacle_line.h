#pragma once

#include "platform/graphics/beam.h"
#include "platform/scene/node.h"

// A harmless line whose ends follow two nodes. An end without a node stays where it is. No level uses it so far.
class ObstacleLine : public Component {
public:
    void SetNode(Node* first, Node* second);

    void LateUpdate() override;

private:
    Beam* line = nullptr;
    Ref<Node> node1, node2;
    PROPERTIES(Component, line)
};
