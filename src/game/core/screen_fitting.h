#pragma once

#include "platform/engine.h"
#include "platform/scene/component.h"

// The camera and canvas adapt to any screen by themselves. These components handle the remaining special cases.

// Scales its node between fitting the screen's width and fitting its height, depending on the aspect ratio.
class CanvasFollowDevice1 : public Component {
public:
    float Match() const;        // 0 fits the width, 1 the height
    float CameraSize() const;   // half the view's height that suits this screen, in world units

    void OnCreate() override;

private:
    bool IsUseCame = false;   // otherwise CameraSize is the camera's own
    float MaxAspect = 2, MinAspect = 1;
    float MaxCamSize = 5, MinCamSize = 5;
    PROPERTIES(Component, IsUseCame, MaxAspect, MinAspect, MaxCamSize, MinCamSize)
};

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
