#pragma once

#include "game/session/ui_player_infor.h"
#include "platform/graphics/beam.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/scroll_view.h"

// The campaign's scrolling level map, from the bottom up.
class UICampaignController : public Component {
public:
    void Level_OnClick(int level);
    void SelectShip_Onclick();

    void Start() override;
    void OnEnable() override;

protected:
    // Overridden for hard mode.
    virtual MODE_PLAY Mode() const { return MODE_PLAY::CAMPAIGN; }
    virtual int LevelCount() const;
    virtual int LastPlayed() const;   // 0: none

private:
    bool IsHard() const { return Mode() == MODE_PLAY::HARD_CAMPAIGN; }
    void InitLevelView();
    void BuildPath();
    void RejectLockedLevel(int level);
    Vec2 LevelPosition(int level) const;
    void CreateLevelButton(int level);
    std::string LevelSprite(int level) const;
    void SetStarLevel(Node& button, int level);
    void UpdatePosition();
    void CallBackShipChoose();

    Node* levelMap = nullptr;
    ScrollView* view = nullptr;
    Beam *pathDone = nullptr, *pathAhead = nullptr;
    Text* lb_sumStars = nullptr;
    Sprite* img_ShipSelected = nullptr;
    bool isContentLoaded = false;
    int nextLevel = 1;   // to play, when the map was built; beyond it once all levels are won
    std::vector<Node*> levelNodes;
    METHODS(Level_OnClick, SelectShip_Onclick)
    PROPERTIES(Component, levelMap, view, pathDone, pathAhead, lb_sumStars, img_ShipSelected)
};

// The level map of hard mode.
class UICampaignHardModeController : public UICampaignController {
protected:
    MODE_PLAY Mode() const override { return MODE_PLAY::HARD_CAMPAIGN; }
    int LevelCount() const override;
    int LastPlayed() const override;
    PROPERTIES(UICampaignController)
};
