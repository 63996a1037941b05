#include "game/pvp/battle/popup_pvp_result.h"

#include "game/core/in_game_sound.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/match/online_game_controller.h"
#include "game/pvp/online_game_data.h"
#include "game/services/monetization/advertisements.h"
#include "game/services/monetization/cross_ads_manager.h"
#include "game/ui/fader_scene.h"

COMPONENT(PopupPvPReSult)

namespace {

constexpr double readingTime = 0.5;   // s

void ShowCard(OnlinePlayerDataUI& card, bool isMine, bool isWinner) {
    const OnlineGameData& match = OnlineGameData::Instance();
    const OnlinePlayerProperties& player = isMine ? match.MyPlayerProperties : match.OtherPlayerProperties;
    card.Show(player.infor, isMine);
    card.SetDisconnect(player.status == PlayerOnlineStatus::Disconnect);
    const int points = match.stake.PointChange(isWinner), amount = match.stake.CurrencyChange(isWinner);
    const bool isGem = match.stake.Entry().type == PvPFeeType::GEM;
    card.ShowAddEffect(points, isGem ? 0 : amount, isGem ? amount : 0);
    card.GetNode()->Child("Changes")->SetActive(points != 0 || amount != 0);
}

// Only a new search asks for a video, or the opponent might leave meanwhile.
void ShowFee(Node& fee, const PvPEntryButtonInfo& entry, bool isRematch) {
    fee.SetActive(entry.type != PvPFeeType::NONE);
    fee.Child("Icon")->SetActive(!isRematch || !entry.NeedsVideo());
    fee.Child("Icon")->Get<Sprite>()->SetPicture(entry.FeeIcon());
    fee.Child("Text")->Get<Text>()->text = entry.NeedsVideo() ? Translate("btn_free") : FormatAmount(entry.cost);
}

}   // namespace

void PopupPvPReSult::Show(bool hasWon, bool isShipLost) {
    GetNode()->SetActive(true);
    victory->SetActive(hasWon);
    rays->SetActive(hasWon);
    defeat->SetActive(!hasWon);
    ShowCard(*winPlayerDataView, hasWon, true);
    ShowCard(*losePlayerDataView, !hasWon, false);
    winPlayerDataView->GetNode()->SetActive(!isShipLost);
    (hasWon ? winPlayerDataView : losePlayerDataView)->GetNode()->SetSiblingIndex(0);
    acceptText->text = Translate("Rematch_Accept");
    for (const Node* button : offerButtons) {
        const bool isRematch = button != offerButtons[static_cast<size_t>(Offer::NewOpponent)];
        ShowFee(*button->Child("Lines/Fee"), OnlineGameData::Instance().stake.Entry(), isRematch);
    }

    SoundManager::Instance().StopAllSoundAndMusic();
    if (InGameSound* sound = InGameSound::Instance()) hasWon ? sound->PlayVictory() : sound->PlayDefeat();
}

void PopupPvPReSult::ShowOffer(Offer value) {
    const Offer previous = std::exchange(offer, value);
    const bool isNew = previous != value;
    if (isNew && (previous == Offer::NewOpponent || value == Offer::NewOpponent)) opponentChangedAt = Time::RealNow();
    for (int index = 0; Node * button : offerButtons) button->SetActive(index++ == static_cast<int>(offer));
    if (!isNew || offer != Offer::Accept || !IsActiveAndEnabled()) return;
    TweenLocalScale(offerButtons[static_cast<size_t>(offer)], 1.05f, 0.15f, {.loops = 4, .loop = Loop::PingPong});
    if (InGameSound* sound = InGameSound::Instance()) sound->ButtonPlay();
}

void PopupPvPReSult::Update() {
    if (offer == Offer::Waiting) waitingText->text = WithRunningDots(Translate("btn_rematch_waiting"));
}

// An opponent who comes back could put a rematch under a finger that is on its way to "New opponent".
void PopupPvPReSult::OnClickOffer() {
    if (isLeaving || Time::RealNow() < opponentChangedAt + readingTime) return;
    OnlineGameController& controller = *OnlineGameController::Instance();
    if (offer != Offer::NewOpponent) return controller.RematchButtonEvent();
    isLeaving = true;
    controller.QuicklyMatch();
}

void PopupPvPReSult::Leave(bool toDuelTab) {
    if (std::exchange(isLeaving, true)) return;
    OnlineGameController::Instance()->OnClickQuitGame();
    Advertisements::Instance().ShowInterstitial([toDuelTab] {
        SoundManager::Instance().StopAllSoundAndMusic();
        CrossAdsManager::HideFloatAds();
        if (InGameSound* sound = InGameSound::Instance()) sound->ButtonMainMenu();
        OnlineGameData::Instance().isClickFromPvP = toDuelTab;
        FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME);
    });
}
