#pragma once

#include "platform/graphics/text.h"
#include "platform/ui/scroll_view.h"

// The way through the campaign's levels, from the bottom up.
class UICampaignController : public Component {
public:
    void Level_OnClick(int level);

    void Started() override;
    void Enabled() override;

private:
    void InitLevelView();
    void LayWay(int from, int to, bool isFlown);
    Node* MakeLevel(int level, int maxLevel);
    void SetStarLevel(Node& button, int level);
    void UpdatePosition();

    Node* levelMap = nullptr;
    ScrollView* view = nullptr;
    Text* lb_sumStars = nullptr;
    std::vector<Node*> buttons;   // by level, from 1
    CALLED(Level_OnClick)
    AUTHORED(Component, levelMap, view, lb_sumStars)
};
