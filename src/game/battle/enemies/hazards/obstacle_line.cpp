/*
 * Copies the nodes' world positions to the ends of a beam in LateUpdate, after they have moved in
 * Update.
 */
#include "game/battle/enemies/hazards/obstacle_line.h"

void ObstacleLine::SetNode(Node* first, Node* second) {
    node1 = first;
    node2 = second;
}

void ObstacleLine::LateUpdate() {
    line->inWorld = true;
    line->points.resize(2);
    if (node1) line->points[0] = node1->WorldPosition();
    if (node2) line->points[1] = node2->WorldPosition();
}

COMPONENT(ObstacleLine)
