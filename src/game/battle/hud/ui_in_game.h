#pragma once

#include "game/core/localization_manager.h"
#include "game/core/singleton.h"
#include "platform/animation/animator.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/layout.h"

// The battle HUD: banner, pickup labels, boss health, and the shield and overload screen borders. Gold, wave and time
// are in BattleCounters, popups in UINaviInGame.
class UIInGame : public SceneSingleton<UIInGame> {
public:
    // The banner. With maxWave 0 only the current wave is shown.
    void StartWaveText(int currentWave, int maxWave);
    // Shows praise for rating 1 (great) or 2 (cool), clear of a miniboss that has just exploded at that height.
    void WaveEndText(int rating, std::optional<float> blastY = {});
    void ShowText(const std::string& text);
    void SetTextStyle(const std::string& key);   // styles the banner

    void ShowGetItemText(const std::string& itemName, Vec2 position);
    void SetTextStyleItemText(const std::string& key);   // styles the most recent label
    void ArrangeLabels();                                // after something has appeared in their way

    // Each boss phase has its own segment of the bar, the first at the right end.
    void ShowBossHealthBar(bool isShow, bool isReset);
    void HideBossHealthBar() { bossHealthBar->SetActive(false); }
    void SetBossHealth(int phase, float fraction);

    void ShieldOn();
    void ShieldOff();
    void ShieldBreak(bool isBroken);   // false restores it
    void OverloadOn();
    void OverloadOff();

    void WarningUI(bool on) { warningUI->SetActive(on); }   // shown while the wave's difficulty rises
    void ShowUI() {}
    void ResetUIIngame();

    // For developers: choose any level or ship.
    void LoadLevelButton();
    void SwitchShipButton();
    void Back() { Scene::LoadScene("HomeScene"); }

    void OnCreate() override;
    void Start() override;

private:
    void ShowBanner(const std::string& text, const std::string& clip, float offset = 0);
    float ClearOfBanner(float labelY) const;
    float CountersBottom() const;
    void SetBorder(Node* edge, bool on);

    Animator* waveTextPrefabs = nullptr;   // the banner
    Text *waveText = nullptr, *waveTextShadow = nullptr;
    Layout* waveTextLayout = nullptr;
    float bannerBottom = 0, bannerTop = 0;   // units
    Animator* bossWarning = nullptr;
    Layout* counters = nullptr;   // at the screen's top

    std::vector<Animator*> itemTextPrefabs;   // labels, used round-robin
    std::vector<Text*> itemNameTexts;
    size_t currentInuseItemText = 0;

    struct Phase {
        Sprite *health = nullptr, *trail = nullptr;   // the trail shows recent damage
        Optional<Sprite*> mark;                       // at the segment's end; null for the last phase
        Tween trailTween = {};
        RECORD(health, trail, mark)
    };
    Node* bossHealthBar = nullptr;
    std::vector<Phase> bossHealthPhases;

    Node *shieldUI = nullptr, *overloadUI = nullptr;   // screen borders
    std::vector<Node*> activeBorders;                  // the newest last
    Node* warningUI = nullptr;
    Node* levelButtonContainer = nullptr;
    METHODS(SwitchShipButton, Back)
    PROPERTIES(SceneSingleton, waveTextPrefabs, waveText, waveTextShadow, waveTextLayout, bossWarning, counters,
               itemTextPrefabs, itemNameTexts, bossHealthBar, bossHealthPhases, warningUI, levelButtonContainer)
};
