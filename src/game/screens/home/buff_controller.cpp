#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/ui/layer_manager.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/progress_bar.h"

namespace {

constexpr float detailTime = 5;   // s
constexpr float inactiveAlpha = 0.4f;
constexpr const char* heroProduct = "crystal_medium_dailybonus_10";

// Shows the share of the buff's time that is left, and returns whether it is running.
bool ShowTimeLeft(Node& icon, ITEM_NAME buff) {
    float share = Save().GetBuffRemainPercentage(EnumName(buff));
    bool isRunning = share > 0;
    icon.Child("Bar")->SetActive(isRunning);
    if (isRunning) icon.Child("Bar")->Get<ProgressBar>()->Set(share);
    return isRunning;
}

}   // namespace

// The running buffs' icons on the home screen, and the details of the one that was tapped.
class BuffController : public Component {
public:
    void Start() override {
        RegisterListener(*this, EventID::UPDATE_BUFF, &BuffController::UpdateViewBuff);
        RegisterListener(*this, EventID::NOTI_HIDE_TOOL_TIP, &BuffController::ClosePopupDetailBuff);
        UpdateViewBuff();
    }
    void OnDisable() override { ClosePopupDetailBuff(); }

    void OpenPopupDetailBuff(ITEM_NAME buff) {
        buffName = buff;
        popupBuff->SetActive(true);
        ShowDetail();
        closeTime = Time::Now() + detailTime;
    }

    void Update() override {
        if (Time::Now() > closeTime) ClosePopupDetailBuff();
    }

private:
    void UpdateViewBuff() {
        buffHeroVantor->SetActive(Save().IsProductPurchased(heroProduct));
        buffBravePilot->SetActive(ShowTimeLeft(*buffBravePilot, ITEM_NAME::BRAVE_PILOT));
        buffGoldBoost->Child("Icon")->Get<Sprite>()->alpha =
            ShowTimeLeft(*buffGoldBoost, ITEM_NAME::GOLD_BOOST) ? 1 : inactiveAlpha;
        if (popupBuff->IsActive()) ShowDetail();
    }

    void ShowDetail() {
        const BuffItem* row = UIConfig::Instance().GetBuffConfig().GetConfig(buffName);
        if (!row) return ClosePopupDetailBuff();
        lb_name->text = UILocalization::GetLocalizedValue(row->name);
        lb_desc->text = UILocalization::GetLocalizedValue(row->desc);
        img_buff->SetPicture(UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(buffName));
        const int seconds = Save().GetBuffRemainTime(EnumName(buffName)), minutes = seconds / 60;
        inactiveNote->SetActive(buffName == ITEM_NAME::GOLD_BOOST && seconds <= 0);   // its icon always shows
        lb_left_time->text =
            minutes > 0 ? UILocalization::GetLocalizedValue("txt_buff_time_left", minutes / 60, minutes % 60) : "";
    }

    void ClosePopupDetailBuff() { popupBuff->SetActive(false); }

    Node *buffGoldBoost = nullptr, *buffHeroVantor = nullptr, *buffBravePilot = nullptr, *popupBuff = nullptr;
    Text *lb_name = nullptr, *lb_desc = nullptr, *lb_left_time = nullptr;
    Sprite* img_buff = nullptr;
    Node* inactiveNote = nullptr;

    ITEM_NAME buffName = ITEM_NAME::GOLD_BOOST;
    double closeTime = 0;
    METHODS(OpenPopupDetailBuff)
    PROPERTIES(Component, buffGoldBoost, buffHeroVantor, buffBravePilot, popupBuff, lb_name, lb_desc, lb_left_time,
               img_buff, inactiveNote)
};
COMPONENT(BuffController)

template <bool isRunning>
static const Node* PreviewBuff() {
    UINavigatorController::Instance()->BackMenu_OnClick();
    if (isRunning) UIPlayerInfor::Instance()->AddReward(ITEM_NAME::GOLD_BOOST, 3);
    UIPlayerInfor::Instance()->AddReward(ITEM_NAME::BRAVE_PILOT, 24);
    auto* buffs = LayerManager::Instance()->GetNode()->GetInChildren<BuffController>();
    buffs->OpenPopupDetailBuff(ITEM_NAME::GOLD_BOOST);
    return buffs->GetNode();
}

SCREEN_PREVIEW(.name = "home_buff", .open = PreviewBuff<true>)
SCREEN_PREVIEW(.name = "home_buff_inactive", .open = PreviewBuff<false>)
