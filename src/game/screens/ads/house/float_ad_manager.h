#pragma once

#include "game/core/singleton.h"
#include "game/services/monetization/house_ads/ad_picture.h"
#include "game/services/monetization/house_ads/cross_ads_config.h"
#include "platform/graphics/text.h"
#include "platform/ui/layout.h"

// The small tilted icon that floats over the home screen and the results, and shows one game after another. It steps
// aside while another screen or a popup covers the one that asked for it.
class FloatAdManager : public TSingleton<FloatAdManager> {
public:
    static FloatAdManager* CreateSingleton();

    void Init(AdRotation floatingGames) { games = std::move(floatingGames); }
    // Does nothing within ten minutes of the last call that took effect. `position` is the icon's centre.
    void ShowAd(Vec2 position, Vec2 size, float rotation);
    void HideAd();
    void OnClickFloatAds();

    void Update() override;

private:
    // What is in front on the screen.
    struct Foreground {
        std::string_view layer;
        size_t popupCount = 0;

        static Foreground Current();
    };

    bool IsCoolDownTimePassed() const;
    bool IsCovered() const;
    Coroutine Rotate();
    std::optional<AdsItem> NextGame();
    void ShowGame(const AdsItem& game, const AdPicture& picture);

    AdRotation games;
    std::optional<AdsItem> adsItem;   // the game that is shown
    bool isFirstShow = true;
    std::optional<double> lastShowTime;   // in real time
    Foreground host;
    CoroutineHandle rotating;   // runs from ShowAd to HideAd

    Layout *origin = nullptr, *floatAdButton = nullptr;
    float topInMenus = 0, topInBattle = 0;   // of the origin
    Sprite* adsIcon = nullptr;
    Text* floatAdTitle = nullptr;
    Node* sampleLabel = nullptr;
    METHODS(OnClickFloatAds)
    PROPERTIES(TSingleton, origin, topInMenus, topInBattle, floatAdButton, adsIcon, floatAdTitle, sampleLabel)
};
