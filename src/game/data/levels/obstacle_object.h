#pragma once

#include <string>
#include <vector>

#include "platform/base/math.h"

class DesignKeys;

enum class ObstacleType { Barrier, Meteor };

// One barrier of a group. Those that rotate carry laser arms.
struct ObstacleNode {
    int nodeId = 0;             // within its group
    std::string obstacleName;   // prefab name in "Obstacles/"
    Vec2 localPosition;

    bool isRotate = false;
    int armCount = 1;           // evenly spread
    float startAngle = 0;       // degrees, of the first arm
    int rotateDirection = -1;   // or 1
    float rotateSpeed = 40;     // degrees/s
    float armLength = 2.5f;

    bool isMoving = false;
    Vec2 moveDirection{1, 0};
    float offset = 2;      // how far it slides
    bool looping = true;   // slides back and forth forever
    float moveSpeed = 1;   // units/s
    float moveDelay = 0;   // s

    bool autoDestroy = false;   // the wave can end without it

    void VisitKeys(DesignKeys& key);
};

// A group of barriers in a formation, with laser beams between some of them.
struct ObstacleObject {
    Vec2 localPosition;   // within the wave's container
    std::vector<ObstacleNode> obstacleNodes;
    ObstacleType obstacleType = ObstacleType::Barrier;
    std::vector<std::string> pairNodes;   // "3.5" links the nodes 3 and 5
    float floatSpeed = 1;                 // units/s, for a falling group

    void VisitKeys(DesignKeys& key);
};
