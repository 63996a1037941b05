#include "game/screens/ads/house/float_ad_manager.h"

#include "game/core/app_settings.h"
#include "game/services/device/api_utils.h"
#include "game/services/monetization/house_ads/downloaders.h"
#include "game/services/upcalls.h"
#include "game/ui/base_box.h"
#include "game/ui/fader_scene.h"
#include "game/ui/layer_manager.h"
#include "game/ui/popup_manager.h"
#include "game/ui/ui_tweens.h"
#include "platform/base/random.h"
#include "platform/ui/popup_transition.h"

namespace {

constexpr float coolDown = 600;    // s
constexpr float minGameTime = 1;   // s, whatever the configuration says
constexpr float popTime = 0.3f;    // s
constexpr float popFrom = 0.6f;

}   // namespace

FloatAdManager* FloatAdManager::CreateSingleton() {
    Node* node = Instantiate("UI/Ads/House/FloadAdsManager");
    node->KeepAcrossScenes();
    return node->Get<FloatAdManager>();
}

void FloatAdManager::ShowAd(Vec2 position, Vec2 size, float rotation) {
    if (!IsCoolDownTimePassed()) return;
    lastShowTime = Time::RealNow();
    origin->top = FaderScene::IsAtHome() ? topInMenus : topInBattle;
    floatAdButton->left = position.x - size.x / 2;
    floatAdButton->top = position.y - size.y / 2;
    floatAdButton->width = size.x;
    floatAdButton->height = size.y;
    adsIcon->GetNode()->SetLocalRotation(rotation);
    host = Foreground::Current();
    rotating.Stop();
    rotating = StartCoroutine(Rotate());
}

bool FloatAdManager::IsCoolDownTimePassed() const {
    return !lastShowTime || Time::RealNow() - *lastShowTime > coolDown;
}

// A game whose picture fails to load loses its turn.
Coroutine FloatAdManager::Rotate() {
    co_await Until{[this] { return !games.Games().empty(); }};
    TextureDownloader& pictures = TextureDownloader::Instance();
    for (;;) {
        if (const std::optional<AdsItem> game = NextGame()) {
            const std::string& url = game->floatAdsImageUrl;
            pictures.GetCachedOrLoadTexture(url);
            while (pictures.IsDownloading(url)) co_await NextFrame();
            if (const AdPicture* picture = pictures.GetCachedTexture(url)) ShowGame(*game, *picture);
        } else {
            adsItem.reset();
        }
        co_await RealSeconds(std::max(games.Step(), minGameTime));
    }
}

std::optional<AdsItem> FloatAdManager::NextGame() {
    if (!std::exchange(isFirstShow, false)) return games.Next();
    return games.Take(static_cast<size_t>(Random::cosmetic.Int(0, static_cast<int>(games.Games().size()))));
}

void FloatAdManager::ShowGame(const AdsItem& game, const AdPicture& picture) {
    adsItem = game;
    picture.ShowOn(*adsIcon);
    floatAdTitle->text = game.adsTitle;
    sampleLabel->SetActive(IsSamplePackage(game.packageName));
    Pop(adsIcon->GetNode(), popFrom, popTime, {.realTime = true});
}

void FloatAdManager::Update() { floatAdButton->GetNode()->SetActive(rotating.IsRunning() && adsItem && !IsCovered()); }

FloatAdManager::Foreground FloatAdManager::Foreground::Current() {
    const BaseLayer* top = LayerManager::Instance() ? LayerManager::Instance()->Top() : nullptr;
    return {top ? top->ClassName() : "", Scene::FindAll<PopupTransition>().size()};
}

bool FloatAdManager::IsCovered() const {
    const Foreground now = Foreground::Current();
    return now.layer != host.layer || now.popupCount > host.popupCount || BaseBox::CurrentBaseBox() ||
           PopupManager::IsShowing();
}

void FloatAdManager::OnClickFloatAds() {
    if (adsItem) APIUtils::OpenPromotion(adsItem->packageName, adsItem->adsUrl);
}

void FloatAdManager::HideAd() { rotating.Stop(); }

COMPONENT(FloatAdManager)

BIND_UPCALL(initFloatAd, [](const AdRotation& games) { FloatAdManager::Instance().Init(games); })
BIND_UPCALL(showFloatAd, [](Vec2 position, Vec2 size, float rotation) {
    FloatAdManager::Instance().ShowAd(position, size, rotation);
})
BIND_UPCALL(hideFloatAd, [] {
    if (FloatAdManager::HasInstance()) FloatAdManager::Instance().HideAd();
})
