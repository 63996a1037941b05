#include "game/screens/results/popup_victory.h"

#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/settings/rating_controller.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"
#include "game/ui/tooltips.h"
#include "platform/graphics/window.h"

COMPONENT(PopupVictory)

namespace {

constexpr float titleY = 395;                                    // canvas units above the centre, after the stars land
constexpr float titleTime = 0.5f;                                // s
constexpr float shortFrameHeight = 450, tallFrameHeight = 828;   // objectives only; with rewards and buttons
constexpr float buttonsY = -430, offerHeight = 100;              // canvas units

constexpr int firstBonusLevel = 33;   // from this level a video adds 50% gold instead of 100%

int LevelNumber() { return UIPlayerInfor::Instance()->currentLevel; }

// For the player who has won the last level.
std::string LeftToWin(bool isHard) {
    constexpr int starsPerLevel = 3;
    const int stars = (Static::maxLevel + Static::maxHardModeLevel) * starsPerLevel - Save().TotalStar();
    const int hardLevels = Static::maxHardModeLevel - Save().GetLevelMaxCurrent(true);
    auto text = [](const char* key, auto... values) { return UILocalization::GetLocalizedValue(key, values...); };
    return text(isHard ? "txt_hard_mode_complete" : "txt_campaign_complete") + "\n" +
           (hardLevels > 0 ? text("txt_left_to_win", stars, hardLevels)
            : stars > 0    ? text("txt_stars_left", stars)
                           : text("txt_everything_won"));
}

}   // namespace

void PopupVictory::ShowPopupVictory(bool status1, bool status2, bool status3, const std::vector<int>& goldReward) {
    isHard = GameController::Instance()->isHardMode();
    status = {status1, status2, status3};
    rewardGold = rewardGem = 0;
    HideContent();
    Open();
    Window::KeepAwake(false);
    levelCleared->text =
        UILocalization::GetLocalizedValue(isHard ? "txt_hard_level_cleared" : "txt_level_cleared", LevelNumber());

    listViewReward->Clear();
    for (size_t index = 0; index < std::min<size_t>(goldReward.size(), 2); ++index) {
        auto gold = static_cast<float>(goldReward[index]);
        listViewReward->SetAReward(ITEM_NAME::GOLD_SMALL_AMOUNT, gold, Earn_gold::campaign);
    }
    rewardGoldDrop = goldReward.at(0);
    if (goldReward.size() > 1) rewardGold = goldReward[1];

    StoreDataVictory();
    CheckAbleNextLevel();
    int stars = static_cast<int>(std::ranges::count(status, true));
    GetRewardCrystalAndPiece(stars);
    StartCoroutine(StartShowContentVictory(stars));
    UpdateQuests();
    AnalyticDataCollector::EndCampaign(true, rewardGoldDrop, rewardGold, rewardGem, storedStars, isHard);
    GameController::Instance()->FailScorePassLevel(storedStars);

    AnalyticDataCollector::LevelEnd();
    if (InGameSound* sound = InGameSound::Instance()) {
        sound->StopSoundTrack();
        sound->PlayVictory();
    }
    UIInGame::Instance()->WarningUI(false);
}

void PopupVictory::HideContent() {
    for (Node* star : g_star) star->SetActive(false);
    for (Objective* line : g_status) line->GetNode()->SetActive(false);
    frame->height = shortFrameHeight;
    for (Node* node : {baseStar, frame->GetNode(), g_reward, listViewReward->GetNode(), g_buttons}) {
        node->SetActive(false);
    }
    for (Node* node : {labelVictory, light}) node->SetLocalPosition({});
    g_buttons->SetLocalPosition({0, buttonsY});
    animatorSummury->SetEnabled(true);
}

// Star conditions accumulate over all wins of a level.
void PopupVictory::StoreDataVictory() {
    if (isHard) Save().SetCurrentHardLevelUnlock(LevelNumber() + 1);
    else Save().SetCurrentLevelUnlock(LevelNumber() + 1);
    storedStars = Save().UpdateLevelProgress(LevelNumber(), true, status[0], status[1], status[2], isHard);
    if (storedStars > 2) QuestDataCollection::Instance().SetGetGoodRating(LevelNumber());
}

void PopupVictory::GetRewardCrystalAndPiece(int stars) {
    const CampaignRewardConfig& config = UIConfig::Instance().GetCampaignRewardConfig();
    for (const UIReward& reward : config.GetRewardEndGame(storedStars, LevelNumber(), stars, isHard)) {
        listViewReward->SetAReward(reward.itemReward, reward.sumReward, Earn_gold::campaign);
        int amount = static_cast<int>(reward.sumReward);
        if (reward.itemReward == ITEM_NAME::CRYSTAL_SMALL_AMOUNT) rewardGem = amount;
        else if (reward.itemReward != ITEM_NAME::CRYSTAL_MEDIUM_AMOUNT) continue;
        AnalyticDataCollector::EarnGem(Earn_crystal::campaign, amount);
    }
}

void PopupVictory::UpdateQuests() {
    QuestDataCollection& quests = QuestDataCollection::Instance();
    quests.GetStarAchievements(Save().TotalStar());
    int levels = Save().GetLevelMaxCurrent(isHard);
    if (isHard) quests.PassXCampaingnHardAchievements(levels);
    else quests.PassXCampaingnAchievements(levels);
}

PopupVictory::Result PopupVictory::GetResult() const { return {"win", storedStars}; }

// Reveal animation

Coroutine PopupVictory::StartShowContentVictory(int stars) {
    co_await Pause(1.8f);
    StartCoroutine(SetDelayShowStar(0.1f, stars));
    co_await Pause(0.5f + 0.5f * static_cast<float>(stars));

    animatorSummury->SetEnabled(false);
    for (Node* node : {labelVictory, light}) TweenLocalY(node, titleY, titleTime);
    co_await Pause(0.2f);
    frame->GetNode()->SetActive(true);
    co_await SetDelayShowStatus(0.1f);
    co_await Pause(1.4f);
    g_reward->SetActive(true);
    TweenValue(g_reward, shortFrameHeight, tallFrameHeight, 0.3f,
               [frame = frame](float height) { frame->height = height; });
    co_await Pause(0.5f);
    listViewReward->GetNode()->SetActive(true);
    if (InGameSound* sound = InGameSound::Instance()) sound->RewardsShown();
    g_buttons->SetActive(true);
    btnDoubleGold->onTaken = [this] {
        TweenValue(this, 0, offerHeight, 0.3f, [this](float closed) {
            frame->height = tallFrameHeight - closed;
            g_buttons->SetLocalPosition({0, buttonsY + closed});
        });
    };
    btnDoubleGold->Show(LevelNumber(), LevelNumber() < firstBonusLevel);

    if (int level = LevelNumber(); level <= 16 && level % 4 == 0) Save().SetGetStaterPack1stWinLevel(1);
    if (Static::flags.useRating) StartCoroutine(ShowPopupRating());
    ShowFloatAds();
    ShowTutorialPointer();
    GameController::Instance()->Lvl1Finished();
}

Coroutine PopupVictory::SetDelayShowStar(float timeDelay, int star) {
    baseStar->SetActive(true);
    co_await Pause(timeDelay);
    for (int index = 0; index < star; ++index) {
        if (index > 0) co_await Pause(0.5f);
        DropStar(g_star.at(static_cast<size_t>(index)));
    }
}

void PopupVictory::DropStar(Node* star) {
    star->SetActive(true);
    star->SetLocalScale(1.8f);
    TweenLocalScale(star, 1, 0.3f, {.ease = Ease::InQuad, .onComplete = [this] {
                                        Shake(baseStar, 10, 0.25f);
                                        if (InGameSound* sound = InGameSound::Instance()) sound->VictoryStar();
                                    }});
}

Coroutine PopupVictory::SetDelayShowStatus(float delayTime) {
    co_await Pause(delayTime);
    for (size_t index = 0; index < g_status.size(); ++index) {
        co_await Pause(0.3f);
        bool isHoarders = index == 2;
        g_status[index]->GetNode()->SetActive(true);
        g_status[index]->Show(status[index] ? Objective::State::Done : Objective::State::Failed,
                              isHoarders ? UINaviInGame::Instance()->CountHoarders() : "");
        if (InGameSound* sound = InGameSound::Instance()) sound->ObjectiveShown(status[index]);
    }
}

Coroutine PopupVictory::ShowPopupRating() {
    co_await Seconds(0.5f);
    int level = LevelNumber();
    if (level > 24 || level % 8 != 0 || Save().SetGetLevelShowRating(0) >= level) co_return;
    Save().SetGetLevelShowRating(level);
    RatingController::OpenPopup();
}

// Navigation

void PopupVictory::CheckAbleNextLevel() {
    int next = LevelNumber() + 1;
    bool isLast = LevelNumber() >= (isHard ? Static::maxHardModeLevel : Static::maxLevel);
    bool hasStars = isHard || UIPlayerInfor::Instance()->CheckStarRequire(next);
    btnNext->SetInteractable(Save().IsLevelPlayable(next, isHard) && hasStars);
    nextLock->GetNode()->SetActive(!isLast && !hasStars);
    ShowMissingStarsOnPress(*nextLock);
    for (Node* button : waysOn) button->SetActive(!isLast);
    campaignEnd->SetActive(isLast);
    if (isLast) leftToWin->text = LeftToWin(isHard);
}

void PopupVictory::NextLevel_Onclick() { LeaveToLevel(LevelNumber() + 1, DirectPoint::previous_level); }

void PopupVictory::Retry_OnClick() { LeaveToLevel(LevelNumber(), DirectPoint::replay); }

static const Node* PreviewVictory() {
    GameController::Instance()->GameWin();
    return Scene::Find("UICanvas")->Child("Victory");
}

SCREEN_PREVIEW(.name = "victory", .scene = "SceneInGame", .open = PreviewVictory, .settleTime = 9)
SCREEN_PREVIEW(.name = "victory_campaign", .scene = "SceneInGame", .levelsWon = Static::maxLevel - 1,
               .level = Static::maxLevel, .open = PreviewVictory, .settleTime = 9)
