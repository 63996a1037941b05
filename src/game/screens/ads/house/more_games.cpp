/*
 * Lists our other games as cells, each with an icon, texts and a button that opens the game's
 * promotion. The embedded AdListManager and the popup both build their cells through
 * CrossAdsItem::AddCells. The first shows the whole list that Init gave it, while the popup waits
 * for the configuration and keeps the games with enableMoreGame. MoreGamesButton is the way into
 * the popup.
 */
#include "game/screens/ads/house/more_games.h"

#include "game/core/app_settings.h"
#include "game/data/static.h"
#include "game/services/device/api_utils.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/services/monetization/house_ads/downloaders.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/toast.h"

void CrossAdsItem::AddCells(const std::string& prefab, Node* content, const std::vector<AdsItem>& games) {
    for (size_t index = 0; index < games.size(); ++index) {
        Node* cell = Instantiate(prefab, content);
        cell->name = std::to_string(index);
        cell->Get<CrossAdsItem>()->SetAdapter(games[index]);
    }
}

void CrossAdsItem::SetAdapter(const AdsItem& game) {
    data = game;
    title->text = game.adsTitle;
    description->text = game.adsDescription;
    sampleLabel->SetActive(IsSamplePackage(game.packageName));
    // The icon may arrive after the cell has been destroyed, so the callback holds a Ref and
    // checks it instead of using the sprite or the cell directly.
    TextureDownloader::Instance().GetCachedOrLoadTexture(game.adsIconUrl, [view = Ref(icon)](const AdPicture& picture) {
        if (view) picture.ShowOn(*view);
    });
}

void CrossAdsItem::OnButtonClick() {
    APIUtils::OpenPromotion(data.packageName, data.adsUrl);
    // A message about the link opens on the scene's canvas, which the list covers.
    if (Toast* toast = Scene::Find<Toast>())
        toast->GetNode()->SetParent(GetNode()->GetInParents<Canvas>()->GetNode(), Node::Keep::Local);
}

COMPONENT(CrossAdsItem)

void AdListManager::ShowAd() {
    // Without an earlier Init there is no list, and the node is left as it is.
    if (!adsList) return;
    GetNode()->SetActive(true);
    CrossAdsItem::AddCells(adItemTemplate, scrollViewContent, *adsList);
}

COMPONENT(AdListManager)

void MoreAdsControllerPopup::Show() {
    // AddCells appends, so filling again while the popup is open would list every game twice.
    if (!IsShowed()) StartCoroutine(ShowAdList());
    BasePopup::Show({});
}

Coroutine MoreAdsControllerPopup::ShowAdList() {
    while (!CrossAdsManager::Instance().Config()) co_await NextFrame();
    // A copy, because the filter below erases games and the manager's configuration has to keep
    // its full list.
    std::vector<AdsItem> games = *CrossAdsManager::Instance().Config()->adsList;
    std::erase_if(games, [](const AdsItem& game) { return !game.enableMoreGame; });
    CrossAdsItem::AddCells(adItemTemplate, scrollViewContent, games);
}

COMPONENT(MoreAdsControllerPopup)

// Opens the list. Hidden unless the house ads have been started.
class MoreGamesButton : public Component {
public:
    // Looked up once, at creation: a manager that starts later doesn't make this button appear.
    void OnCreate() override { GetNode()->SetActive(CrossAdsManager::HasInstance()); }
    void Open() { MoreAdsControllerPopup::Instance()->Show(); }

    METHODS(Open)
    PROPERTIES(Component)
};
COMPONENT(MoreGamesButton)

static const Node* PreviewList() {
    MoreAdsControllerPopup::Instance()->Show();
    return MoreAdsControllerPopup::Instance()->GetNode();
}

SCREEN_PREVIEW(
        .name = "more_games", .prepare = [] { Static::flags.show_cross_ads = 1; }, .open = PreviewList)
