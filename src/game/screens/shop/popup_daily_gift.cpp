#include "game/screens/shop/popup_daily_gift.h"

#include "game/core/out_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/quests/quest_screen.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/shop/daily_gift.h"
#include "game/ui/screen_preview.h"

// One day of the calendar: collected, today's or to come.
class ItemGift : public Component {
public:
    void SetContent(const DailyGiftCFG& gift, int day, int today) {
        UIReward reward;   // not constructed from the item, which would draw the random piece
        reward.itemReward = gift.nameReward;
        reward.sumReward = gift.sumReward;
        cell->Show(reward);
        caption->text = UILocalization::GetLocalizedValue(gift.strDay, day + 1);
        if (day == today) caption->color = todayColor;
        frame->SetPicture(day < today    ? "Menu/Parts/well"
                          : day == today ? "Menu/Parts/panel_offer"
                                         : "Menu/Parts/panel");
        content->alpha = day < today ? collectedAlpha : 1;
        tick->SetActive(day < today);
        fxCurDay->SetActive(day == today);
    }

private:
    static constexpr Color todayColor{0.75f, 0.93f, 0.4f};
    static constexpr float collectedAlpha = 0.35f;

    RewardCell* cell = nullptr;
    Text* caption = nullptr;
    Sprite* frame = nullptr;
    Visual* content = nullptr;
    Node *tick = nullptr, *fxCurDay = nullptr;
    PROPERTIES(Component, cell, caption, frame, content, tick, fxCurDay)
};
COMPONENT(ItemGift)

bool PopupDailyGift::Open(std::function<void()> onClaimed) {
    Close();
    PopupDailyGift* popup = OpenPopup();
    if (!popup) return false;
    popup->actCallBackClaimed = std::move(onClaimed);
    popup->LoadContent();
    return true;
}

void PopupDailyGift::LoadContent() {
    for (int day = 0; const DailyGiftCFG& gift : UIConfig::Instance().GetDailyGiftConfig().GetListDailyGift())
        Instantiate("UI/Shop/GiftDay", calendar)->Get<ItemGift>()->SetContent(gift, day++, DailyGift::Day());
    btnClaim->SetInteractable(DailyGift::CanClaim());
}

void PopupDailyGift::Claim_OnClick() {
    std::optional<UIReward> gift = DailyGift::Claim(actCallBackClaimed);
    if (!gift) return;
    CheckLiveTime::Instance().ShowNotiFinishQuest();
    if (IQuestMNG::IsOpen()) IQuestMNG::Instance()->UpdateUI();
    popupOpenGift->SetActive(true);
    receivedGift->Show(*gift);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClaimGem();
}

void PopupDailyGift::Dismiss() {
    Close();
    Static::flags.indexShowPopupOnHome = 1;
    AnalyticsManager::DailyGiftExit(DailyGift::Day());
}

COMPONENT(PopupDailyGift)

static void CollectSixGifts() {
    for (int day = 0; day < 6; ++day) Save().SaveCountReceiveDailiGift();
}

static const Node* PreviewCalendar() {
    PopupDailyGift::Open();
    return PopupDailyGift::Instance()->GetNode();
}

static const Node* PreviewReceivedGift() {
    Node* overlay = PreviewCalendar()->Child("Received");
    overlay->SetActive(true);
    overlay->GetInChildren<RewardCell>()->Show({ITEM_NAME::SHIELD_BOOST, 2});
    return overlay;
}

SCREEN_PREVIEW(.name = "daily_gift", .prepare = CollectSixGifts, .open = PreviewCalendar)
SCREEN_PREVIEW(.name = "daily_gift_received", .open = PreviewReceivedGift)
