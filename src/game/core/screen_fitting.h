#pragma once

#include "platform/scene/component.h"

// The camera and canvas adapt to any screen by themselves. These components handle the remaining special cases.

// Adds a top margin on tall screens, which may have a camera notch.
class NotchFix : public Component {
public:
    void OnCreate() override;
    PROPERTIES(Component)
};

// On tablets, widens the backdrop (nodes tagged "BGImage"), which is drawn for phones.
class FixCamera : public Component {
public:
    void OnCreate() override;
    PROPERTIES(Component)
};

// Scales the layout size of its node and all its ancestors.
class AutoSizeForScale : public Component {
public:
    void SetScaleContent(float scale);

    void OnEnable() override;

private:
    std::vector<Layout*> arrRectTrans;
    PROPERTIES(Component)
};
