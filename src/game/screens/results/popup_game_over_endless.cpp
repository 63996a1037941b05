#include "game/screens/results/popup_game_over_endless.h"

#include "game/battle/modes/endless_controller.h"
#include "game/core/in_game_sound.h"
#include "game/core/ui_localization.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/random_reward.h"
#include "game/session/ui_player_infor.h"
#include "game/ui/screen_preview.h"

COMPONENT(PopupGameOverEndless)

namespace {

// Frame heights in canvas units: the heading with the wave, and what each further row adds.
constexpr float headingHeight = 290, rewardsHeight = 140, offerHeight = 112, retryHeight = 176;
constexpr size_t rewardsPerRow = 4;   // the columns of the rewards' grid
constexpr float growTime = 0.5f;      // s

}   // namespace

void PopupGameOverEndless::SetWavePass(int wave) {
    int best = Save().GetHighestEndlessPassedWave();
    curWavePass = wave;
    isHasNewRecord = wave > best;
    Save().SaveHighestEndlessPassedWave(wave);
    Save().SaveSoon();
    lb_wave->text = UILocalization::GetLocalizedValue(LocalizationKey::lbl_pause_current_wave, wave);
    lb_best_wave->text = best ? UILocalization::GetLocalizedValue("txt_best_so_far", best) : "";
}

void PopupGameOverEndless::ShowPopupGameOver(const std::vector<int>& goldRewards) {
    for (Node* node : {objNewRecord, listViewReward->GetNode(), g_button, btnDoubleGold->GetNode()}) {
        node->SetActive(false);
    }
    frame->height = headingHeight;
    Open();

    listViewReward->Clear();
    int totalGold = 0;
    for (int gold : goldRewards) {
        if (gold <= 0) continue;
        listViewReward->SetAReward(ITEM_NAME::GOLD_SMALL_AMOUNT, static_cast<float>(gold), Earn_gold::endless);
        totalGold += gold;
    }
    GetRewardWavePassed();
    AnalyticDataCollector::EndlessEnd(curWavePass);
    AnalyticDataCollector::RewardEndless(totalGold, 0, 0);

    PlayDefeatMusic();
    StartCoroutine(StartShowContent(totalGold > 0));
}

// Each milestone pays once a day.
void PopupGameOverEndless::GetRewardWavePassed() {
    int wavesPassed = static_cast<EndlessController*>(GameController::Instance())->WavesPassed();
    QuestDataCollection::Instance().PassWaveXEndlessAchievements(wavesPassed);
    const EndlessConfig& milestones = UIConfig::Instance().GetEndlessConfig();
    int reached = milestones.CountReached(wavesPassed);
    for (int index = Save().NumEndlessRewardReceived(); index < reached; ++index) {
        const EndlessReward* milestone = milestones.GetReward(index);
        listViewReward->SetAReward(DrawReward(milestone->reward), static_cast<float>(milestone->sumReward),
                                   Earn_gold::endless);
    }
    Save().SaveEndlessRewardTimeReceived(reached);
}

Coroutine PopupGameOverEndless::StartShowContent(bool hasGold) {
    co_await Pause(1.8f);
    if (isHasNewRecord) {
        co_await Pause(0.2f);
        objNewRecord->SetActive(true);
    }
    co_await Pause(0.1f);
    // The frame grows around its centre, which lifts the title.
    const size_t rewardRows = (listViewReward->GetNode()->ChildCount() + rewardsPerRow - 1) / rewardsPerRow;
    float height =
        headingHeight + static_cast<float>(rewardRows) * rewardsHeight + (hasGold ? offerHeight : 0) + retryHeight;
    TweenValue(this, headingHeight, height, growTime, [this](float value) { frame->height = value; });
    co_await Seconds(growTime);
    co_await Pause(0.4f);
    listViewReward->GetNode()->SetActive(true);
    ShowFloatAds();
    co_await Pause(0.5f);
    g_button->SetActive(true);
    if (!hasGold) co_return;
    btnDoubleGold->onTaken = [this, height] {
        TweenValue(this, height, height - offerHeight, growTime, [this](float value) { frame->height = value; });
    };
    btnDoubleGold->Show(0, true);
}

// Navigation

void PopupGameOverEndless::LeaveRun(SCREEN_NAME screen, void (InGameSound::*sound)(), void (*prepare)()) {
    Leave(sound, [screen, prepare] {
        prepare();
        AnalyticsManager::EndlessEnd();
        FaderScene::Instance().GotoScreen(screen);
    });
}

void PopupGameOverEndless::Upgrade_OnClick() {
    LeaveRun(SCREEN_NAME::HOME, &InGameSound::ButtonMainMenu, [] {
        AnalyticDataCollector::upgradeDirectPoint = DirectPoint::endless;
        UIPlayerInfor::Instance()->curTab = TAB_TYPE::TAB_UPGRADE;
    });
}

void PopupGameOverEndless::MainMenu_OnClick() {
    bool hasNewUnlock = CheckLiveTime::CheckHasNewUnLockProgress();
    LeaveRun(hasNewUnlock ? SCREEN_NAME::HOME : SCREEN_NAME::LEVELMAP, &InGameSound::ButtonMainMenu, [] {
        AnalyticDataCollector::mapDirectPoint = DirectPoint::endless;
        UIPlayerInfor::Instance()->curModePlay = MODE_PLAY::ENDLESS;
    });
}

void PopupGameOverEndless::Retry_Onclick() {
    LeaveRun(SCREEN_NAME::ENDLESSPLAY, &InGameSound::ButtonReplay,
             [] { AnalyticDataCollector::endlessDirectPoint = DirectPoint::replay; });
}

static const Node* PreviewGameOver() {
    GameController::Instance()->collectedGold = 1240;
    GameController::Instance()->LoseBattle(false);
    return Scene::Find("UICanvas")->Child("GameOver");
}

static const Node* PreviewManyRewards() {
    const Node* popup = PreviewGameOver();
    auto* rewards = popup->GetInChildren<RewardList>(Node::Filter::All);
    for (const EndlessReward& milestone : UIConfig::Instance().GetEndlessConfig().GetListReward())
        rewards->SetAReward(DrawReward(milestone.reward), static_cast<float>(milestone.sumReward), Earn_gold::endless);
    return popup;
}

SCREEN_PREVIEW(.name = "endless_over_rewards", .scene = "SceneEndless", .mode = MODE_PLAY::ENDLESS,
               .open = PreviewManyRewards, .settleTime = 4)
SCREEN_PREVIEW(.name = "endless_over", .scene = "SceneEndless", .mode = MODE_PLAY::ENDLESS, .open = PreviewGameOver,
               .settleTime = 4)
