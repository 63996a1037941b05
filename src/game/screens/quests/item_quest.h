#pragma once

#include "game/session/quests/quest.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/progress_bar.h"

// A row of the quest screen: reward, requirement, progress and the one button that the quest's state calls for.
class ItemQuest : public Component {
public:
    // Only the first row that can be claimed has the gold button.
    void SetContentView(const IQuest& quest, bool isFirst);
    const std::string& ConditionName() const { return condition; }

    void CLaim_OnClick();
    void Doing_OnClick();
    void Watch_OnClick();
    void Open_OnClick();
    void ShowLockedTooltip();

    void OnDisable() override { isOfferReported = false; }
    void Update() override;

private:
    void ShowButton(const IQuest& quest, bool isFirst);
    void CheckTimeAds();
    void ShowEffClaim(ITEM_NAME item);

    std::string condition;
    bool isClaimed = false;   // the row still shows the level that was just claimed
    bool isOfferReported = false;

    Sprite *background = nullptr, *img_reward = nullptr, *img_bg_reward = nullptr, *progressFill = nullptr;
    FadingGroup* content = nullptr;
    Text *lb_quest_name = nullptr, *lb_decs = nullptr, *lb_progress = nullptr, *lb_reward = nullptr;
    ProgressBar* progressQuest = nullptr;
    Button *btnClaimFirst = nullptr, *btn_claim = nullptr, *btnDoing = nullptr, *btnWatchAds = nullptr,
           *btn_open = nullptr;
    Text* watchText = nullptr;
    Sprite* watchIcon = nullptr;
    Node *doingLock = nullptr, *pieceImg = nullptr, *stamp = nullptr, *shine = nullptr;

    METHODS(CLaim_OnClick, Doing_OnClick, Watch_OnClick, Open_OnClick, ShowLockedTooltip)
    PROPERTIES(Component, background, img_reward, img_bg_reward, progressFill, content, lb_quest_name, lb_decs,
               lb_progress, lb_reward, progressQuest, btnClaimFirst, btn_claim, btnDoing, btnWatchAds, btn_open,
               watchText, watchIcon, doingLock, pieceImg, stamp, shine)
};
