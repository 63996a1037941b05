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

    void Started() override;
    void Enabled() override;

protected:
    // Overridden for hard mode.
    virtual MODE_PLAY Mode() const { return MODE_PLAY::CAMPAIGN; }
    virtual int LevelCount() const;
    virtual int MaxLevel() const;     // the next one to play
    virtual int LastPlayed() const;   // 0: none

private:
    bool IsHard() const { return Mode() == MODE_PLAY::HARD_CAMPAIGN; }
    void InitLevelView();
    void LayWay();
    Vec2 PlaceOf(int level) const;
    void MakeLevel(int level);
    std::string FaceOf(int level) const;
    void SetStarLevel(Node& button, int level);
    void UpdatePosition();
    void CallBackShipChoose();

    Node* levelMap = nullptr;
    ScrollView* view = nullptr;
    Beam *wayDone = nullptr, *wayAhead = nullptr;
    Text* lb_sumStars = nullptr;
    Sprite* img_ShipSelected = nullptr;
    bool isContentLoaded = false;
    CALLED(Level_OnClick, SelectShip_Onclick)
    AUTHORED(Component, levelMap, view, wayDone, wayAhead, lb_sumStars, img_ShipSelected)
};

// The level map of hard mode.
class UICampaignHardModeController : public UICampaignController {
protected:
    MODE_PLAY Mode() const override { return MODE_PLAY::HARD_CAMPAIGN; }
    int LevelCount() const override;
    int MaxLevel() const override;
    int LastPlayed() const override;
    AUTHORED(UICampaignController)
};
