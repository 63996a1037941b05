/*
 * Fills a slot with a game taken from CrossManager and returns that game when the slot is
 * disabled. Start and each later OnEnable launch LoadMoregame, which takes a game and shows its
 * icon once the texture is there. In between, Infor holds the taken game: a tap opens it, and
 * OnDisable reads from it what to give back.
 */
#include "game/core/app_settings.h"
#include "game/services/device/api_utils.h"
#include "game/services/monetization/house_ads/cross_manager.h"
#include "platform/ui/layout.h"

namespace {
constexpr float retryDelay = 2;   // s, if the list hasn't loaded yet
}   // namespace

// A slot on a screen that shows the icon of one of our other games, and gives the game back when it is hidden.
class MoregameItemUi : public Component {
public:
    void OnEnable() override {
        // Keeps the previous game's icon out of sight until SetTexture has the new one.
        IconView->GetNode()->SetActive(false);
        // The first OnEnable comes before Start, which does the loading that time. Loading in both
        // would take two games, and only the one left in Infor would be given back.
        if (_isInited) StartCoroutine(LoadMoregame());
    }

    void Start() override {
        _isInited = true;
        StartCoroutine(LoadMoregame());
    }

    void OnClick() {
        if (Infor) APIUtils::OpenPromotion(Infor->package);
    }

    void OnClickClose() { GetNode()->SetActive(false); }

    void OnDisable() override {
        if (Infor && CrossManager::Instance()) CrossManager::Instance()->UnUseGame(Infor->package);
        Infor.reset();
    }

private:
    Coroutine LoadMoregame() {
        if (!CrossManager::Instance()) co_return;
        // Waits once, not until the list is there. After the delay GetGame is asked in any case,
        // and if it has no game the icon stays hidden and taps do nothing.
        if (!CrossManager::Instance()->IsMoregameLoaded()) co_await RealSeconds(retryDelay);
        Infor = CrossManager::Instance()->GetGame(isFull);
        if (Infor)
            co_await CrossManager::GetTexture(*Infor, isFull, [this](const AdPicture& icon) { SetTexture(icon); });
    }

    void SetTexture(const AdPicture& icon) {
        IconView->GetNode()->SetActive(true);
        icon.ShowOn(*IconView);
        sampleLabel->SetActive(IsSamplePackage(Infor->package));
        if (!UseNativeSize) return;
        auto* layout = IconView->GetNode()->Get<Layout>();
        layout->width = layout->height = 0;   // fits the sprite
    }

    std::optional<MoregameInfor> Infor;
    bool _isInited = false;

    bool isFull = false, UseNativeSize = false;
    Sprite* IconView = nullptr;
    Node* sampleLabel = nullptr;
    METHODS(OnClick, OnClickClose)
    PROPERTIES(Component, isFull, UseNativeSize, IconView, sampleLabel)
};
COMPONENT(MoregameItemUi)
