#pragma once

#include "game/data/config/ui_config.h"
#include "platform/ui/button.h"

// Shows the scene's one tooltip at the target, for that long or until the next touch.
void ShowToolTip(const Node& target, const std::string& text, float seconds = 2);
// For the cover of a play button whose level needs more stars.
void ShowMissingStarsOnPress(Button& cover);
// "Endless: from level 12." Empty for a feature that has no name.
std::string GetToolTipContentProgression(UNLOCK_PROGRESS feature);
void ShowLockedToolTip(const Node& target, UNLOCK_PROGRESS feature);

// Disables a button until its feature is unlocked. Meanwhile a cover takes the taps and says when that will be.
class FeatureLock : public Component {
public:
    void OnCreate() override;
    void OnEnable() override;

private:
    UNLOCK_PROGRESS feature = UNLOCK_PROGRESS::UNLOCK_UPGRADESHIP;
    Button* button = nullptr;
    Button* cover = nullptr;
    float hideDelay = 2;   // s
    PROPERTIES(Component, feature, button, cover, hideDelay)
};
