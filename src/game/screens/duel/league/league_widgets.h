#pragma once

#include "game/pvp/league.h"
#include "game/ui/back_handler.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/progress_bar.h"

// A page over the duel tab's entries. A back button, its own or the header's, and the back key close it.
class LeaguePage : public Component, public BackHandler {
public:
    void Close();
    bool OnBack() override;
    void OnDisable() override;   // leaving the tab closes it too

    METHODS(Close)
    PROPERTIES(Component)
};

// A step of the ladder: its cup and badge, and whichever of name, prizes and progress the prefab has room for.
class PvPRewardReview : public Component {
public:
    void ShowInfo(const DataRewardPvPInfo& step);
    void ShowStanding(int points);   // the step of that total, and how far along it is

private:
    Sprite *cupImage = nullptr, *rankImage = nullptr;
    Optional<Text*> rankText, goldText, gemText, pointsText, percentText;   // a prize's text hides with its parent
    Optional<ProgressBar*> apSlider;
    Tween progress;
    PROPERTIES(Component, cupImage, rankImage, rankText, goldText, gemText, pointsText, percentText, apSlider)
};
