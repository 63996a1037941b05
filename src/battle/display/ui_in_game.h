#pragma once

#include "platform/scene/node.h"

// The battle's display: banner, names of what has been picked up, boss health, frames of shield and overload.
class UIInGame : public Component {
public:
    static UIInGame* Instance() { return instance; }

    // The banner. Without a count of waves only the current one is named.
    void StartWaveText(int /*currentWave*/, int /*maxWave*/) {}
    void WaveEndText(int /*rating*/) {}   // praise for a great or a cool one
    void ShowText(const std::string& /*text*/) {}
    void SetTextStyle(const std::string& /*key*/) {}   // of that text

    void ShowGetItemText(const std::string& /*itemName*/, Vec2 /*position*/) {}
    void SetTextStyleItemText(const std::string& /*key*/) {}   // of the one shown last

    void ShowBossHealthBar(bool /*isShow*/, bool /*isReset*/) {}
    void HideBossHealthBar() {}
    void SetBossHealth(int /*phase*/, float /*share*/) {}

    void ShieldOn() {}
    void ShieldOff() {}
    void ShieldBreak(bool /*isBroken*/) {}   // or else whole again
    void OverloadOn() {}
    void OverloadOff() {}

    void WarningUI(bool /*on*/) {}   // the wave's enemies grow bolder
    void ShowUI() {}
    void ResetUIIngame() {}
    void LoadLevelButton() {}   // developers choose a level

    void Created() override { instance = this; }

private:
    static inline Ref<UIInGame> instance;
    AUTHORED(Component)
};
