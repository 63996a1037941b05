/*
 * Settles a season with the player through up to two boxes in a row. ShowSeasonSettlement opens
 * SeasonGiftBox if there are prizes; closing that box opens ResetRankBox if a new season has
 * begun. Without prizes the settlement is claimed at once and only the second box can appear. Both
 * boxes are instantiated for each showing and destroyed on closing, so neither carries state over
 * to the next settlement.
 */
#include "game/screens/duel/league/season_boxes.h"

#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/screens/duel/league/league_widgets.h"
#include "game/screens/rewards/gift_item.h"
#include "game/ui/screen_preview.h"
#include "platform/ui/button.h"

constexpr float closeDelay = 1;   // s, while the gifts rise

// Announces a new season. Like SeasonGiftBox, it is made for one showing.
class ResetRankBox : public BaseBox {
public:
    static void Open() { Instantiate("Dialog/Prefabs/Boxs/ResetRankBox"); }

    void Start() override { cup->ShowInfo(PvPRankingDatabase::Instance().PvPRankings.front()); }
    void OnClickCloseButton() override {
        // A click that arrives while another box is on top is ignored, and the node goes only if
        // the box did close.
        if (CurrentBaseBox() == this && CloseCurrentBox()) GetNode()->Destroy();
    }

private:
    PvPRewardReview* cup = nullptr;
    PROPERTIES(BaseBox, cup)
};
COMPONENT(ResetRankBox)

// The prizes of the steps that the player has reached. They are granted once, by the button or by closing the box.
class SeasonGiftBox : public BaseBox {
public:
    void Offer(const SeasonSettlement& settlement) {
        // Kept as a copy: the claim comes on a later tap, when the settlement passed by the caller
        // may be gone.
        due = settlement;
        const DataRewardPvPInfo& step = PvPRankingDatabase::Instance().PvPRankings.at(due.step);
        cup->ShowInfo(step);
        messageText->text = UILocalization::GetLocalizedValue("lb_rank_archived", step.Title());
        std::vector<UIReward> rewards;
        for (const GiftItemData& prize : due.prizes) {
            // Two pictures are enough here: every prize that isn't coins is drawn as crystals.
            const bool isGold = prize.giftType == GiftType::COIN;
            rewards.emplace_back(isGold ? ITEM_NAME::GOLD_SMALL_AMOUNT : ITEM_NAME::CRYSTAL_SMALL_AMOUNT,
                                 static_cast<float>(prize.Value));
        }
        gifts = GiftItem::Deal(*giftContainer, rewards);
        if (OutGameSound* sound = OutGameSound::Instance()) sound->PlayUnlockSound();
    }

    // The first tap grants the prizes and plays the animation, and CloseSoon closes the box a
    // second later. Further taps find the prizes claimed and return.
    void OnClickClaimButton() {
        if (!Claim()) return;
        claimButton->SetInteractable(false);
        for (GiftItem* gift : gifts) gift->DoGetAnim();
        if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClaimCoin();
        StartCoroutine(CloseSoon());
    }

    void OnClickCloseButton() override {
        if (CurrentBaseBox() != this) return;
        // Grants the prizes to a player who closes the box without pressing the claim button.
        // After the button this does nothing, so CloseSoon can come through here too.
        Claim();
        CloseCurrentBox();
        GetNode()->Destroy();
        if (due.isNewSeason) ResetRankBox::Open();
    }

private:
    bool Claim() {
        // The flag is set before the prizes are granted, so no second call can reach due.Claim,
        // whichever way it comes.
        if (std::exchange(isClaimed, true)) return false;
        due.Claim();
        return true;
    }
    Coroutine CloseSoon() {
        co_await RealSeconds(closeDelay);
        OnClickCloseButton();
    }

    PvPRewardReview* cup = nullptr;
    Text* messageText = nullptr;
    Node* giftContainer = nullptr;
    Button* claimButton = nullptr;

    SeasonSettlement due;
    std::vector<GiftItem*> gifts;
    bool isClaimed = false;
    METHODS(OnClickClaimButton)
    PROPERTIES(BaseBox, cup, messageText, giftContainer, claimButton)
};
COMPONENT(SeasonGiftBox)

void ShowSeasonSettlement(const SeasonSettlement& due) {
    if (!due.prizes.empty()) return Instantiate("Dialog/Prefabs/Boxs/SeasonGiftBox")->Get<SeasonGiftBox>()->Offer(due);
    // With nothing to hand over there is no button to wait for, so the settlement is claimed right
    // here.
    due.Claim();
    if (due.isNewSeason) ResetRankBox::Open();
}

// Stages a change of season: the cache holds the given points for season 0 while the settlement is
// made for season 1. It overwrites the settled state and the cached score, and it needs a box to
// open, since the node returned is that of the current box.
template <int points>
static const Node* PreviewSettlement() {
    PlumDataManager::SetSettled(0, 0);
    PlumDataManager::SetPvPLeagueCacheValue(0, points);
    ShowSeasonSettlement(SeasonSettlement::For(1, 0));
    return BaseBox::CurrentBaseBox()->GetNode();
}

SCREEN_PREVIEW(.name = "season_gift", .open = PreviewSettlement<1100>, .settleTime = 1.6f)
SCREEN_PREVIEW(.name = "season_start", .open = PreviewSettlement<0>, .settleTime = 0.6f)
