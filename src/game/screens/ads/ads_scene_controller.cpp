#include "game/core/ui_localization.h"
#include "game/screens/ads/trailer.h"
#include "game/services/upcalls.h"
#include "game/ui/back_handler.h"
#include "game/ui/screen_preview.h"
#include "platform/base/utf8.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/io/preferences.h"
#include "platform/ui/layout.h"

namespace {

constexpr const char* soundKey = "adssoundon";
constexpr float closeButtonTime = 0.25f, noticeDelay = 0.75f, letterTime = 0.02f;   // s
constexpr float finishedPlateWidth = 64;                                            // canvas units

}   // namespace

// A full-screen ad behind a countdown. Closing it after the countdown earns the reward; closing it earlier asks first.
class AdsSceneController : public Component, public BackHandler {
public:
    static Node* ShowAds(std::function<void(bool watched)> done) {
        Node* screen = Instantiate("UI/Ads/Screen");
        screen->Get<AdsSceneController>()->closeAdsCallBack = std::move(done);
        return screen;
    }

    void Start() override {
        ShowSound(Preferences::Get(soundKey, 1) == 1);
        StartCoroutine(CountDown());
        StartCoroutine(ShowInformText());
    }

    void SoundOnOff() {
        ShowSound(!adsSoundOn);
        Preferences::Set(soundKey, adsSoundOn ? 1 : 0);
        Preferences::SaveSoon();
    }

    void CloseAds() {
        if (adsTime <= 0) DialogCloseVideo();
        else SetAsking(true);
    }

    void DialogCloseVideo() {
        GetNode()->SetActive(false);
        GetNode()->Destroy();
        if (auto done = std::exchange(closeAdsCallBack, nullptr)) done(adsTime <= 0);
    }

    void DialogKeepWatching() { SetAsking(false); }

    bool OnBack() override {
        if (confirmDialog->IsActive()) DialogKeepWatching();
        else CloseAds();
        return true;
    }

    void OnPause(bool isPaused) override {
        isInBackground = isPaused;
        trailer->SetPaused(IsHalted());
    }

private:
    bool IsHalted() const { return isInBackground || confirmDialog->IsActive(); }

    void SetAsking(bool isAsking) {
        confirmDialog->SetActive(isAsking);
        trailer->SetPaused(IsHalted());
    }

    void ShowSound(bool isOn) {
        adsSoundOn = isOn;
        btnSoundImage->SetPicture(isOn ? "Screens/Online/Icons/sound_on" : "Screens/Online/Icons/sound_off");
        trailer->SetMuted(!isOn);
    }

    Coroutine CountDown() {
        while (adsTime > 0) {
            timeText->text = FormatText("{0:00}s", {static_cast<int>(std::ceil(adsTime))});
            co_await NextFrame();
            if (!IsHalted()) adsTime -= Time::RealDelta();
        }
        timeText->text.clear();
        informText->GetNode()->Parent()->SetActive(false);
        TweenColor(xButtonImage, Color{}, closeButtonTime);
        TweenColor(closeButtonImage, green, closeButtonTime);
        TweenValue(this, timeTextBG->width, finishedPlateWidth, closeButtonTime,
                   [this](float width) { timeTextBG->width = width; });
    }

    // Types the notice letter by letter.
    Coroutine ShowInformText() {
        std::string notice = UILocalization::GetLocalizedValue("txt_ads_wait");
        co_await RealSeconds(noticeDelay);
        informText->GetNode()->Parent()->SetActive(true);
        for (char byte : notice) {
            if (!IsUtf8Continuation(byte)) co_await RealSeconds(letterTime);
            informText->text += byte;
        }
    }

    std::function<void(bool)> closeAdsCallBack;
    bool adsSoundOn = true, isInBackground = false;

    float adsTime = 30;   // s left
    Trailer* trailer = nullptr;
    Text *timeText = nullptr, *informText = nullptr;
    Sprite *xButtonImage = nullptr, *closeButtonImage = nullptr, *btnSoundImage = nullptr;
    Layout* timeTextBG = nullptr;
    Node* confirmDialog = nullptr;
    Color green;
    METHODS(SoundOnOff, CloseAds, DialogCloseVideo, DialogKeepWatching)
    PROPERTIES(Component, adsTime, trailer, timeText, informText, xButtonImage, closeButtonImage, btnSoundImage,
               timeTextBG, confirmDialog, green)
};
COMPONENT(AdsSceneController)

BIND_UPCALL(showTrailerAd, AdsSceneController::ShowAds)

static const Node* PreviewLeaving() {
    Node* screen = AdsSceneController::ShowAds({});
    screen->Get<AdsSceneController>()->CloseAds();
    return screen->Child("Leave");
}

static const Node* PreviewAd() { return AdsSceneController::ShowAds({}); }

SCREEN_PREVIEW(.name = "video_ad", .open = PreviewAd, .settleTime = 2.2f)
SCREEN_PREVIEW(.name = "video_ad_leave", .open = PreviewLeaving)
