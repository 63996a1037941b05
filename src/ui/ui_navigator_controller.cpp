/*
 * Runs the frame around the screens out of battle: the row of tabs, the header with its balances,
 * and one shared tooltip. Started wires the toggles, locks tabs by progress, shows the balances,
 * and then opens the level map if isAtLevelMap is set, or else the stored tab. Tab presses and
 * calls to SwitchTab both end in SwitchTab_OnClick, where only the play tab opens and the others
 * answer with a tooltip. SwitchToPlay and BackMenu_OnClick move between home and map and change
 * the header to match.
 */
#include "ui/ui_navigator_controller.h"

#include "core/event_dispatcher.h"
#include "core/out_game_sound.h"
#include "core/ui_localization.h"
#include "data/static.h"
#include "platform/ui/counting.h"
#include "ui/check_live_time.h"
#include "ui/tab_play_mode.h"
#include "ui/ui_home_controller.h"
#include "ui/ui_setting_controller.h"

// A locked tab is marked and dimmed, but its toggle is left alone, so a press still reaches
// SwitchTab_OnClick and gets its explanation. Lock and icon are both optional.
void TabButton::SetLocked(bool value) {
    notActive = value;
    if (lock) lock->SetActive(value);
    if (icon) icon->alpha = value ? 0.35f : 1;
}

void UINavigatorController::Created() {
    instance = this;
    RegisterListener(*this, EventID::UpdateGoldAndRuby, &UINavigatorController::UpdateUI);
}

void UINavigatorController::Started() {
    for (TabButton* tab : listTabs) {
        tab->GetToggle()->changed = [this, tab](bool on) {
            // A toggle going off is ignored; only the one going on means a choice.
            if (on) SwitchTab_OnClick(*tab);
        };
    }
    // Has to come before the first tab is opened, because SwitchTab_OnClick decides by the locks
    // set here.
    CheckTutorial();
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    // Starting from the saved amounts makes the first UpdateUI see no gain, so it writes the
    // balances directly instead of counting up from nothing.
    curGold = static_cast<int>(keeper.Gold());
    curCrystal = static_cast<int>(keeper.Crystal());
    UpdateUI();
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    if (player.isAtLevelMap) SwitchToPlay(player.curModePlay, true);
    else ShowFirstTab();
}

// Tabs

TabButton* UINavigatorController::Find(TAB_TYPE type) const {
    auto found = std::find_if(listTabs.begin(), listTabs.end(), [&](TabButton* tab) { return tab->tabType == type; });
    // Null when the row has no such tab; callers check for it.
    return found == listTabs.end() ? nullptr : *found;
}

void UINavigatorController::SwitchTab(TAB_TYPE type) {
    if (TabButton* tab = Find(type)) SwitchTab_OnClick(*tab);
}

void UINavigatorController::ShowFirstTab() { SwitchTab(UIPlayerInfor::Instance()->curTab); }

void UINavigatorController::ShowTabSelected(const TabButton& selected) {
    for (TabButton* tab : listTabs) tab->GetToggle()->Set(tab == &selected);
}

void UINavigatorController::SwitchTab_OnClick(TabButton& tab) {
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    // Both a locked tab and an open one other than play end up here; notActive then chooses
    // between the two explanations.
    if (tab.notActive || tab.tabType != TAB_TYPE::TAB_PLAY) {
        // What is locked or still to come says so, and the player stays where they are.
        if (TabButton* current = Find(TAB_TYPE::TAB_PLAY)) ShowTabSelected(*current);
        if (tab.notActive) ShowToolTipLockTab(tab.tabType);
        else ShowComingSoon(tab.tabType);
        // Play is stored even though another tab was asked for, so the next ShowFirstTab doesn't
        // repeat the refusal.
        player.curTab = TAB_TYPE::TAB_PLAY;
        // A screen already up is kept. With none, as when the navigator has just started, the code
        // goes on and opens home, so that a refused tab doesn't leave the view empty.
        if (LayerManager::Instance().Top()) return;
    } else {
        ShowTabSelected(tab);
        player.curTab = tab.tabType;
    }
    SetHeaderDefault();
    if (UIHomeController* home = UIHomeController::GetInstance()) home->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
}

void UINavigatorController::CheckTutorial() {
    for (TabButton* tab : listTabs) {
        // A tab without an unlockedBy feature is never locked.
        tab->SetLocked(tab->unlockedBy && !CheckLiveTime::IsUnlockProgression(*tab->unlockedBy));
    }
}

Vec2 UINavigatorController::GetPosTab(TAB_TYPE type) const {
    TabButton* tab = Find(type);
    // A missing tab yields the zero position.
    return tab ? tab->GetNode()->Position() : Vec2{};
}

// Notices

void UINavigatorController::ShowToolTip(const Node& target, const std::string& text) {
    constexpr float duration = 2;   // s
    // Made on first use and then kept; later calls only change its words and target.
    if (!toolTip) toolTip = Copy("UI/Kit/Tooltip", Stage::Find("UICanvas"))->Get<Tooltip>();
    toolTip->GetNode()->SetActive(true);
    toolTip->Say(text);
    toolTip->PointAt(target, duration);
}

void UINavigatorController::ShowToolTipLockTab(TAB_TYPE type) {
    TabButton* tab = Find(type);
    if (tab && tab->unlockedBy) ShowToolTip(*tab->GetNode(), GetToolTipContentProgression(*tab->unlockedBy));
}

void UINavigatorController::ShowComingSoon(TAB_TYPE type) {
    if (TabButton* tab = Find(type)) ShowToolTip(*tab->GetNode(), UILocalization::GetLocalizedValue("lb_comming_soon"));
}

// Builds the line saying at which level a feature opens. The text argument is optional and only
// gets its style set here, while the words are returned for the caller to show. A feature without
// an entry in the table returns an empty string and leaves the text untouched.
std::string UINavigatorController::GetToolTipContentProgression(UNLOCK_PROGRESS feature, Text* text) {
    static const std::map<UNLOCK_PROGRESS, const char*> names{
        {UNLOCK_PROGRESS::UNLOCK_UPGRADESHIP, "txt_tab_upgrade"},
        {UNLOCK_PROGRESS::UNLOCK_GACHA, "txt_tab_gacha"},
        {UNLOCK_PROGRESS::UNLOCK_SHOP, "txt_tab_shop"},
        {UNLOCK_PROGRESS::UNLOCK_QUEST, "txt_tab_quest"},
        {UNLOCK_PROGRESS::UNLOCK_ENDLESS, "lb_title_endless"},
        {UNLOCK_PROGRESS::UNLOCK_CAMPAIGN_HARD, "lb_title_hardmode"}};
    auto name = names.find(feature);
    if (name == names.end()) return {};
    if (text) UILocalization::SetStyleText("txt_tut_unlock_at", text);
    // The feature's own name is translated first, then put into the sentence together with the
    // level.
    return UILocalization::GetLocalizedValue("txt_tut_unlock_at", UILocalization::GetLocalizedValue(name->second),
                                             UIConfig::Instance().GetUnlockConfig().GetLevelUnlockProgress(feature));
}

// The header

void UINavigatorController::SetHeaderDefault() {
    btnBack->SetActive(false);
    img_ava->SetActive(true);
}

void UINavigatorController::SetHeaderForLevelMap() {
    btnBack->SetActive(true);
    img_ava->SetActive(false);
}

void UINavigatorController::UpdateUI() {
    DataKeeper& keeper = *GameData::Instance()->dataKeeper();
    auto show = [](Text* text, int& shown, int now, int most) {
        auto write = [most](int amount) { return Static::FormatNumberAddChar(amount, ",", most); };
        // A loss is seen at once, a gain is counted up.
        if (now - shown >= 25) CountTo(text, shown, now, write, 0.25f);
        else text->text = write(now);
        // Passed by reference, this updates curGold or curCrystal. It must follow CountTo, which
        // starts from the old amount; the next update then compares with the new total even if the
        // counting is still under way.
        shown = now;
    };
    show(lb_gold, curGold, static_cast<int>(keeper.Gold()), 999999999);
    show(lb_ruby, curCrystal, static_cast<int>(keeper.Crystal()), 999999);
}

void UINavigatorController::Setting_OnClick() {
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    if (OutGameSound* sound = OutGameSound::Instance()) sound->PlaySoundClickButton();
    if (auto* settings = UISettingController::GetInstance()) settings->Show(LAYER_TYPE::POPUP);
}

// Adding gold or rubies asks for the shop tab, so it meets the same refusal in SwitchTab_OnClick
// as a press on that tab.
void UINavigatorController::AddGold_OnClick() { SwitchTab(TAB_TYPE::TAB_SHOP); }
void UINavigatorController::AddRuby_OnClick() { SwitchTab(TAB_TYPE::TAB_SHOP); }

// The map

void UINavigatorController::SwitchToPlay(MODE_PLAY mode, bool isFromInGame) {
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    // Coming from a battle, the stored tab may already be play while the fresh row of toggles
    // doesn't show it yet, so the flag forces the selection.
    if (player.curTab != TAB_TYPE::TAB_PLAY || isFromInGame) {
        player.curTab = TAB_TYPE::TAB_PLAY;
        if (TabButton* tab = Find(TAB_TYPE::TAB_PLAY)) ShowTabSelected(*tab);
    }
    SetHeaderForLevelMap();
    // Set before the map is shown, because TabPlayMode reads it on being enabled to choose its
    // page.
    player.curModePlay = mode;
    if (TabPlayMode* map = TabPlayMode::GetInstance()) map->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

void UINavigatorController::BackMenu_OnClick() {
    SetHeaderDefault();
    UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::HOME;
    // Cleared so that the next start of the navigator opens the stored tab and not the map.
    UIPlayerInfor::Instance()->isAtLevelMap = false;
    if (UIHomeController* home = UIHomeController::GetInstance()) home->Show(LAYER_TYPE::BELOW_NAVIGATOR);
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
}

COMPONENT(TabButton)
COMPONENT(UINavigatorController)
