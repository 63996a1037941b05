/*
 * Shows a ladder step with its cup, badge and prizes, and a player's standing on it. ShowStanding
 * finds the step for a number of points, passes it to ShowInfo and adds the progress; RankingCell
 * does this for each leaderboard row. The texts and the slider in PvPRewardReview are optional, so
 * layouts may leave them out.
 */
#include "game/screens/duel/league/league_widgets.h"

#include "game/core/format_text.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/social/ranking_board.h"
#include "platform/ui/popup_transition.h"

namespace {

constexpr float fillDelay = 0.7f, fillTime = 0.5f;   // s
constexpr int topPlaces = 3;

void ShowPrize(Text* text, const DataRewardPvPInfo& step, GiftType type) {
    if (!text) return;
    const auto prize = std::ranges::find(step.seasonPrizes, type, &GiftItemData::giftType);
    const bool hasPrize = prize != step.seasonPrizes.end();
    // Set in both cases, so that a row refilled with another step gets its prize back. The parent
    // is switched, which hides whatever accompanies the text too.
    text->GetNode()->Parent()->SetActive(hasPrize);
    if (hasPrize) text->text = FormatAmount(prize->Value);
}

}   // namespace

void LeaguePage::Close() {
    UINavigatorController::Instance()->SetHeaderDefault();
    if (auto* transition = GetNode()->Get<PopupTransition>()) transition->Remove();
    else GetNode()->SetActive(false);
}

void LeaguePage::OnDisable() {
    // A page with a transition is destroyed once disabled; one without it is merely hidden by
    // Close and can be shown again.
    if (GetNode()->Get<PopupTransition>()) GetNode()->Destroy();
}

bool LeaguePage::OnBack() {
    Close();
    return true;
}

void PvPRewardReview::ShowInfo(const DataRewardPvPInfo& step) {
    cupImage->SetPicture(step.icon);
    rankImage->SetPicture(PvPRankingDatabase::Instance().Badge(step));
    if (rankText) rankText->text = step.Title();
    ShowPrize(goldText, step, GiftType::COIN);
    ShowPrize(gemText, step, GiftType::GEM);
}

void PvPRewardReview::ShowStanding(int points) {
    const PvPRankingDatabase& ladder = PvPRankingDatabase::Instance();
    // `percent` runs to 100: 37.5 is shown as "37.50%" and moves the slider to 0.375.
    const auto [index, percent] = ladder.Locate(points);
    ShowInfo(ladder.PvPRankings[index]);
    if (pointsText) pointsText->text = FormatAmount(points);
    if (percentText) percentText->text = FormatText("{0:0.00}%", {percent});
    if (!apSlider) return;
    // Ends an earlier fill, so that two tweens don't move the same slider. The new one starts from
    // where the slider stands and ends 1.2 s later, after a 0.7 s delay and a 0.5 s fill.
    progress.Stop();
    progress = TweenValue(this, apSlider->Fraction(), percent / 100, fillTime,
                          [this](float fraction) { apSlider->Set(fraction); }, {.delay = fillDelay});
}

// A player on a league leaderboard.
class RankingCell : public LeaderboardRow {
    void ShowDetails(const UserProfile& player) override {
        // A player without a name is listed by id.
        if (player.name.empty()) name->text = player.id;
        rankingNumber->text = std::to_string(player.rank);
        topMark->SetActive(player.rank <= topPlaces);
        standing->ShowStanding(player.pvpScore);
    }

    Text* rankingNumber = nullptr;
    Node* topMark = nullptr;
    PvPRewardReview* standing = nullptr;
    PROPERTIES(LeaderboardRow, rankingNumber, topMark, standing)
};

COMPONENT(LeaguePage)
COMPONENT(PvPRewardReview)
COMPONENT(RankingCell)
