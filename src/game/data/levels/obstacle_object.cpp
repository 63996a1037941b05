/*
 * Maps barrier groups and their nodes to the keys of the design files. The rotation and movement
 * flags come before the keys that depend on them, because each decides whether its block is
 * visited at all.
 */
#include "game/data/levels/obstacle_object.h"

#include "game/data/levels/design_keys.h"

void ObstacleNode::VisitKeys(DesignKeys& key) {
    key("ni", nodeId);
    key("on", obstacleName);
    key("lp", localPosition);
    key.Flag("r", isRotate);
    if (isRotate) {
        key("ac", armCount);
        key("sa", startAngle);
        key("al", armLength);
        // The sign is the direction.
        float signedSpeed = rotateSpeed * rotateDirection;
        // A stored -40 splits into direction -1 and speed 40, and writing multiplies them back to
        // -40. A speed of zero gives direction 1.
        key("rs", signedSpeed);
        rotateDirection = signedSpeed < 0 ? -1 : 1;
        rotateSpeed = std::abs(signedSpeed);
    }
    key.Flag("m", isMoving);
    if (isMoving) {
        key.Flag("l", looping);
        key("os", offset);
        key("md", moveDirection);
        key("ms", moveSpeed);
        key("mdl", moveDelay);
    }
    key.Flag("ad", autoDestroy);
}

void ObstacleObject::VisitKeys(DesignKeys& key) {
    key("lp", localPosition);
    key("on", obstacleNodes);
    key("ot", obstacleType);
    key("pn", pairNodes);
    key("fs", floatSpeed, 1);
}
