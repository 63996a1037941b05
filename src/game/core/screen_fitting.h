#pragma once

#include "platform/scene/component.h"

// Camera and canvas fit themselves to every screen. These see to what else its shape asks for.

// Leaves a strip free at the top of tall screens, where a camera may look through.
class NotchFix : public Component {
public:
    void Created() override;
    AUTHORED(Component)
};

// Widens the backdrop, which is drawn for phones, on tablets: the node with the tag "BGImage".
class FixCamera : public Component {
public:
    void Created() override;
    AUTHORED(Component)
};

// Makes its node and all above it larger or smaller.
class AutoSizeForScale : public Component {
public:
    void SetScaleContent(float scale);

    void Enabled() override;

private:
    std::vector<Area*> arrRectTrans;
    AUTHORED(Component)
};
