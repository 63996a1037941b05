#pragma once

#include "game/screens/ads/house/base_popup.h"
#include "game/services/monetization/house_ads/cross_ads_config.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// One game in a list.
class CrossAdsItem : public Component {
public:
    // Appends one cell for each game, named by its index.
    static void AddCells(const std::string& prefab, Node* content, const std::vector<AdsItem>& games);

    void SetAdapter(const AdsItem& game);
    void OnButtonClick();

private:
    AdsItem data;

    Sprite* icon = nullptr;
    Text *title = nullptr, *description = nullptr;
    Node* sampleLabel = nullptr;
    METHODS(OnButtonClick)
    PROPERTIES(Component, icon, title, description, sampleLabel)
};

// A list of all promoted games, for a screen to embed. Each ShowAd appends all of them.
class AdListManager : public Component {
public:
    void Init(const CrossAdsConfig& config) { adsList = config.adsList; }
    void ShowAd();
    void HideAd() { GetNode()->SetActive(false); }

private:
    std::optional<std::vector<AdsItem>> adsList;

    PrefabPath adItemTemplate = "UI/Ads/House/Cell";
    Node* scrollViewContent = nullptr;
    PROPERTIES(Component, adItemTemplate, scrollViewContent)
};

// Lists the games that the configuration marks for it.
class MoreAdsControllerPopup : public SingletonPopup<MoreAdsControllerPopup> {
public:
    void Show();

private:
    Coroutine ShowAdList();   // waits for the configuration

    PrefabPath adItemTemplate = "UI/Ads/House/Cell";
    Node* scrollViewContent = nullptr;
    PROPERTIES(SingletonPopup, adItemTemplate, scrollViewContent)
};
