/*
 * Fills the dialog for one level and carries out the player's choice. ShowPopup stores the level
 * and the mode, and three routines then paint from these and from the saved data: the stars
 * needed, the rewards, and the ship's power against the level's. Switching ships repaints only the
 * last, since the other two don't depend on the ship. Play hands the level and mode to
 * UIPlayerInfor, asks for the battle scene and spends the boosters.
 */
#include "ui/popup_level_confirm.h"

#include "core/event_dispatcher.h"
#include "core/out_game_sound.h"
#include "core/ui_localization.h"
#include "data/formula.h"
#include "data/game_data.h"
#include "data/static.h"
#include "data/ui_config.h"
#include "quests/quest_data_collection.h"
#include "ui/check_live_time.h"
#include "ui/fader_scene.h"
#include "ui/ui_navigator_controller.h"

namespace {

DataKeeper& Keeper() { return *GameData::Instance()->dataKeeper(); }

}   // namespace

void PopupLevelConfirm::Enabled() {
    RegisterListener(*this, EventID::UpdateGoldAndRuby, &PopupLevelConfirm::UpdateGold);
    // Boosters picked earlier are forgotten when the dialog opens on the home scene; elsewhere the
    // list stays until ConsumeBoost clears it.
    if (Stage::SceneName() == "HomeScene") UIPlayerInfor::Instance()->listBoosterPreActived.clear();
    UpdateGold();
}

void PopupLevelConfirm::UpdateGold() {
    txt_cur_gold->text = Static::FormatNumberAddChar(static_cast<int>(Keeper().Gold()), ",", 999999999);
}

void PopupLevelConfirm::ShowPopup(int level, MODE_PLAY playMode) {
    curLevel = level;
    currentPlayMode = playMode;
    const char* title = playMode == MODE_PLAY::HARD_CAMPAIGN ? "txt_level_select_hard" : "txt_level_select";
    txt_level->text = UILocalization::GetLocalizedValue(title, level);
    ShowRequirement();
    ShowRewards();
    ShowLevelDifficulty();
}

void PopupLevelConfirm::ShowRequirement() {
    bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    // A negative requirement counts as 0.
    int required = std::max(Static::GetStarLevelRequirement(curLevel), 0);
    // Stars hold back the normal campaign only. With 40 stars where 45 are asked, Play is off and
    // "40 / 45" shows; at 45 Play is on and the whole requirement, its parent node included, is
    // hidden.
    bool isEnough = isHard || Keeper().TotalStar() >= required;
    btnPlay->SetInteractable(isEnough);
    txt_star_require->GetNode()->Parent()->SetActive(!isEnough);
    txt_star_require->text = std::to_string(Keeper().TotalStar()) + " / " + std::to_string(required);
    int rating = Keeper().GetStarRatingByLevel(curLevel, isHard);
    for (size_t star = 0; star < g_star.size(); ++star) {
        // A rating of 2 fills the stars at indices 0 and 1.
        g_star[star]->SetPicture(static_cast<int>(star) < rating ? "Menu/Parts/star_won" : "Menu/Parts/star_empty");
    }
    btnSwitchShip->SetInteractable(Keeper().GetListShips().size() >= 2);
    btnUpgrade->SetInteractable(CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_UPGRADESHIP));
}

void PopupLevelConfirm::ShowLevelDifficulty() {
    const ShipInfo* ship = Keeper().GetShipInfo(Keeper().CurrentSelectedShipId());
    // Without a selected ship the power part keeps what it showed before.
    if (!ship) return;
    img_cur_ship->SetPicture(UIConfig::Instance().GetUpgradeConfig().GetSpritePreShow(ship->shipId));
    shipName->text = std::string(EnumName(ship->shipName)) + " Lv." + std::to_string(ship->level);
    for (size_t mark = 0; mark < stars.size(); ++mark) {
        // The evolve value counts from 0 while the marks count from 1, hence <=: a ship at evolve
        // 0 lights one mark, at evolve 2 three.
        stars[mark]->Get<Sprite>()->alpha = static_cast<int>(mark) <= ship->evolve ? 1 : 0.25f;
    }
    const ShipData* data = GameData::Instance()->ships.Find(ShipData::KeyOf(ship->shipId));
    int asked = Formula::GetLevelDifficulty(curLevel);
    // A ship missing from the table is reckoned with a rarity factor of 1.
    int power = static_cast<int>(Formula::GetShipPower(ship->level, ship->evolve, data ? data->rarityMod : 1));
    txt_powerShip->text = std::to_string(asked);
    txt_cur_power->text = std::to_string(power);
    // The level's power is raised to at least 1 so that the division never meets a zero.
    float share = static_cast<float>(power) / static_cast<float>(std::max(asked, 1));
    // The bar is full at one and a half times the power asked: 900 against 1000 is a share of 0.9
    // and fills 0.6 of it.
    powerBar->Set(std::min(share / 1.5f, 1.0f));
    struct Judgement {
        float below;
        const char* color;
    };
    constexpr Judgement judgements[] = {
        {0.5f, "#FF1C00FF"}, {0.9f, "#FFC800FF"}, {1.1f, "#FFFFFFFF"}, {1.5f, "#00DE1EFF"}};
    // The first row whose limit lies above the share gives the colour, so the rows must stay in
    // rising order. A share of 1.0 passes 0.5 and 0.9 and stops at 1.1, white; from 1.5 on no row
    // fits and the text turns grey.
    auto found =
        std::find_if(std::begin(judgements), std::end(judgements), [&](auto& row) { return share < row.below; });
    txt_powerShip->color = Static::Parse(found == std::end(judgements) ? "#808080FF" : found->color);
}

// Each star brings one of them; those won already are ticked.
void PopupLevelConfirm::ShowRewards() {
    const CampaignRewardConfig& rewards = UIConfig::Instance().GetCampaignRewardConfig();
    bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    std::vector<UIReward> all =
        isHard ? rewards.GetAllLevelHardModeReward(curLevel) : rewards.GetAllLevelReward(curLevel);
    // What is left to win is asked for separately from the full list; the difference between the
    // two gives the ticks.
    std::vector<UIReward> left = isHard ? rewards.GetRewardLevelHardMode(curLevel) : rewards.GetRewardLevel(curLevel);
    for (size_t index = 0; index < listViewReward.size(); ++index) {
        Node& cell = *listViewReward[index];
        // Cells beyond the rewards are hidden, and rewards beyond the cells are not shown.
        cell.SetActive(index < all.size());
        if (index >= all.size()) continue;
        const UIReward& reward = all[index];
        // Entries are matched by item alone, not by amount: a reward is ticked once no entry for
        // its item is left.
        bool isReceived = std::none_of(left.begin(), left.end(),
                                       [&](const UIReward& other) { return other.itemReward == reward.itemReward; });
        cell.Child("Icon")->Get<Sprite>()->SetPicture(
            UIConfig::Instance().GetItemConfig().GetSpriteItemWithName(reward.itemReward));
        cell.Child("Icon")->Get<Sprite>()->alpha = isReceived ? 0.4f : 1;
        // An amount of 0 leaves the text blank, and a fraction is cut off.
        cell.Child("Text")->Get<Text>()->text =
            reward.sumReward != 0 ? std::to_string(static_cast<int>(reward.sumReward)) : "";
        cell.Child("Tick")->SetActive(isReceived);
    }
}

void PopupLevelConfirm::SwitchShip_OnClick() {
    const std::vector<ShipInfo>& ships = Keeper().GetListShips();
    auto current = std::find_if(ships.begin(), ships.end(),
                                [](const ShipInfo& ship) { return ship.shipId == Keeper().CurrentSelectedShipId(); });
    // The step wraps round: with three ships, index 2 leads to 3 % 3 = 0. A selected ship that
    // isn't in the list leads to the first. The list must not be empty here, which the button
    // ensures by being off below two ships.
    size_t next = current == ships.end() ? 0 : static_cast<size_t>(current - ships.begin() + 1) % ships.size();
    Keeper().SetCurrentSelectedShipId(ships[next].shipId);
    ShowLevelDifficulty();
}

void PopupLevelConfirm::Upgrade_OnClick() {
    Close();
    // The tab can be switched in place only where a navigator exists; from any other scene the
    // home scene is loaded instead.
    if (UINavigatorController::HasInstance()) UINavigatorController::Instance().SwitchTab(TAB_TYPE::TAB_UPGRADE);
    else FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME, true);
}

void PopupLevelConfirm::Play_OnClick() {
    // The exchange returns the old value, so the first press passes and later ones stop here,
    // before a second scene change or a second spending of boosters.
    if (std::exchange(isPlayPressed, true)) return;
    if (callBackNextLevel) callBackNextLevel();
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    // The battle's level and mode are written before the scene is asked for.
    player.SetCurrentLevel(curLevel);
    player.SetCurrentModePlay(currentPlayMode);
    bool isHard = currentPlayMode == MODE_PLAY::HARD_CAMPAIGN;
    FaderScene::Instance().GotoScreen(isHard ? SCREEN_NAME::HARDMODEPLAY : SCREEN_NAME::PLAY, true);
    ConsumeBoost();
    if (OutGameSound* sound = OutGameSound::Instance()) {
        sound->FadeOutBgMusicsHome();
        sound->PlaySoundClickButton();
    }
}

void PopupLevelConfirm::ConsumeBoost() {
    UIPlayerInfor& player = *UIPlayerInfor::Instance();
    // Each active booster costs one from the stock. The active flags stay as they are; only the
    // list of picks is emptied.
    if (player.isShieldBoostActived) Keeper().ConsumeShieldBooster(1);
    if (player.isOverloadBoostActived) Keeper().ConsumeOverloadBooster(1);
    if (player.isGunBoostActived) Keeper().ConsumeGunBooster(1);
    player.listBoosterPreActived.clear();
}

// Out of a battle there is nothing behind it to go back to.
void PopupLevelConfirm::Close_OnClick() {
    bool isHome = Stage::SceneName() == "HomeScene";
    Close();
    if (!isHome) FaderScene::Instance().GotoScreen(SCREEN_NAME::LEVELMAP, true);
}

bool PopupLevelConfirm::Back() {
    Close_OnClick();
    return true;
}

COMPONENT(PopupLevelConfirm)
