#pragma once

#include "game/screens/hangar/craft.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"
#include "platform/ui/progress_bar.h"

// The level bar. Every 15 levels, the next colour is laid over the last.
class ProgressUpgrade : public Component {
public:
    void SetContentBar(int level);

private:
    ProgressBar* bar = nullptr;
    Sprite *img_pre_status = nullptr, *img_cur_status = nullptr;
    std::vector<SpriteName> listImgStatus;   // by tier
    PROPERTIES(Component, bar, img_pre_status, img_cur_status, listImgStatus)
};

// The hangar's page for ships or drones: a cell for each, the selected one on the pad, and the buttons that upgrade,
// unlock and evolve it.
class CraftPage : public Component {
public:
    void Select(int id);
    void SelectFirst() { selected = FirstSelection(); }   // when the hangar opens, before it shows a page
    int Selected() const { return selected; }
    void NextChoose_OnClick() { Select((selected + 1) % Count()); }
    void Previous_OnClick() { Select((selected + Count() - 1) % Count()); }
    void LevelUpOnClick();
    void EvolveOnClick();   // also unlocks
    void TryOnClick();
    void InfoOnClick();

    void OnCreate() override { stageTop = *stage->top; }
    void Start() override;
    void OnEnable() override;
    void LateUpdate() override;

protected:
    virtual int Count() const = 0;
    virtual Craft Describe(int id) const = 0;
    virtual int FirstSelection() const = 0;
    // Charges and grants, or returns false if the player has too little gold.
    virtual bool LevelUp(int id) = 0;
    // These charge and grant too. The page has checked that the player can pay.
    virtual void Unlock(int id) = 0;
    virtual void Evolve(int id) = 0;
    virtual void PrepareTestFlight(int id) = 0;
    // Whether a tutorial's hand belongs on this craft's cell.
    virtual bool IsTutorialTarget(TutorialData tutorial, int id) const = 0;
    virtual void OnSelect(int /*id*/) {}

private:
    void UpdateUI();
    void ShowCell(int id);
    void ShowPortrait(const Craft& craft);
    void ShowStats(const Craft& craft);
    void ShowLevelUpButton(const Craft& craft);
    void ShowEvolveButton(const Craft& craft);
    void ShowDescription(int form);
    void UnfoldBoard(float share);   // 0 is closed, 1 is open
    void PlayLevelUp(int powerGain);

    PrefabPath cellPrefab;
    Node *grid = nullptr, *stars = nullptr, *levelGroup = nullptr, *formTabs = nullptr, *infoArrow = nullptr;
    Sprite *portrait = nullptr, *pilot = nullptr, *rarityChip = nullptr;
    Text *lb_name = nullptr, *lb_rarity = nullptr, *lb_rank = nullptr, *description = nullptr;
    Text *lb_power = nullptr, *lb_power_up_level = nullptr, *lb_level = nullptr, *risingGain = nullptr;
    ProgressUpgrade* progUpgrade = nullptr;
    Button *btn_level_up = nullptr, *btn_evolve = nullptr;
    FadingGroup* board = nullptr;
    Layout* stage = nullptr;   // of the portrait
    Particles* levelUpFX = nullptr;

    std::vector<Node*> cells;
    int selected = 0;
    bool isBoardOpen = false;
    Tween unfolding;
    float stageTop = 0;   // while the board is closed
    METHODS(NextChoose_OnClick, Previous_OnClick, LevelUpOnClick, EvolveOnClick, TryOnClick, InfoOnClick)
    PROPERTIES(Component, cellPrefab, grid, stars, levelGroup, formTabs, infoArrow, portrait, pilot, rarityChip,
               lb_name, lb_rarity, lb_rank, description, lb_power, lb_power_up_level, lb_level, risingGain, progUpgrade,
               btn_level_up, btn_evolve, board, stage, levelUpFX)
};
