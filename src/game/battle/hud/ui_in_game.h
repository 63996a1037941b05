#pragma once

#include "game/core/localization_manager.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/area.h"

// The battle's display: banner, names of what has been picked up, boss health, frames of shield and overload.
// The row with gold, wave and time stands in BattleCounters, what opens over the battle in UINaviInGame.
class UIInGame : public Component {
public:
    static UIInGame* Instance() { return instance; }

    // The banner. Without a count of waves only the current one is named.
    void StartWaveText(int currentWave, int maxWave);
    void WaveEndText(int rating);   // praise for a great or a cool one
    void ShowText(const std::string& text);
    void SetTextStyle(const std::string& key);   // of the banner's text

    void ShowGetItemText(const std::string& itemName, Vec2 position);
    void SetTextStyleItemText(const std::string& key);   // of the one shown last

    // A boss has several phases, each with a part of the bar. The first one stands at its right end.
    void ShowBossHealthBar(bool isShow, bool isReset);
    void HideBossHealthBar() { bossHealthBar->SetActive(false); }
    void SetBossHealth(int phase, float share);

    void ShieldOn();
    void ShieldOff();
    void ShieldBreak(bool isBroken);   // or else whole again
    void OverloadOn();
    void OverloadOff();

    void WarningUI(bool on) { warningUI->SetActive(on); }   // the wave's enemies grow bolder
    void ShowUI() {}
    void ResetUIIngame();

    // For developers: all levels to choose from, and all ships.
    void LoadLevelButton();
    void SwitchShipButton();
    void Back() { Stage::LoadScene("HomeScene"); }

    void Created() override;
    void Started() override;

private:
    void ShowBanner(const std::string& text, const std::string& clip);
    void SetEdge(Node* edge, bool on);

    static inline Ref<UIInGame> instance;

    Animator* waveTextPrefabs = nullptr;   // the banner
    Text *waveText = nullptr, *waveTextShadow = nullptr;
    Area* waveTextRoom = nullptr;

    std::vector<Animator*> itemTextPrefabs;   // labels, used in turn
    std::vector<Text*> itemNameTexts;
    size_t currentInuseItemText = 0;

    struct Phase {
        Sprite *health = nullptr, *trail = nullptr;   // the trail shows what the last hits have taken
        Sprite* mark = nullptr;                       // at its end; the last one has none
        Tween fall = {};
        RECORD(health, trail, mark)
    };
    Node* bossHealthBar = nullptr;
    std::vector<Phase> bossHealthPhases;

    Node *shieldUI = nullptr, *overloadUI = nullptr;   // edges of the screen
    Node* warningUI = nullptr;
    Node* levelButtonContainer = nullptr;
    CALLED(SwitchShipButton, Back)
    AUTHORED(Component, waveTextPrefabs, waveText, waveTextShadow, waveTextRoom, itemTextPrefabs, itemNameTexts,
             bossHealthBar, bossHealthPhases, warningUI, levelButtonContainer)
};
