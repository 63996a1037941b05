/*
 * Shows the player's place in the league and pages through its leaderboard. OnEnable fills the
 * cards from the cached points and then starts two requests: one for the first page of the world
 * list, one for the rows around the player. The second answer closes the waiting box, updates the
 * cached standing and starts GiveReward. Update asks for further pages as the list is scrolled and
 * keeps the season countdown current. Both requests pass through WhenRead, where readCount ties
 * each answer to the read that asked for it.
 */
#include "game/screens/duel/league/pvp_ranking_panel.h"

#include "game/core/ui_localization.h"
#include "game/screens/duel/league/season_boxes.h"
#include "game/services/online/b_main.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/reply.h"
#include "platform/base/clock.h"

namespace {

// Also the test for a further page: an answer with fewer entries than this is taken as the last
// one.
constexpr int pageSize = 20;
constexpr float waitingDelay = 0.3f;   // s; a quick answer shouldn't make the waiting box flash

std::string BoardName() { return MyPlayFabManager::BoardName(protocol::Statistic::League); }

std::vector<UserProfile> ConvertData(const protocol::Board& board) {
    std::vector<UserProfile> players;
    for (const protocol::BoardEntry& entry : board.entries) players.push_back(ProfileOf(entry, true));
    return players;
}

}   // namespace

void PvPRankingPanel::OnEnable() {
    page->SetActive(false);
    ShowPoints(PlumDataManager::CachedPoints());
    ReadLeaderBoard();
}

void PvPRankingPanel::ShowBoard() {
    page->SetActive(true);
    // Missing rows mean that the last read failed or hasn't finished, so opening the page starts a
    // new one. Answers still on their way to the old read are then dropped by WhenRead.
    if (!board->OwnRow() || board->WorldCount() == 0) ReadLeaderBoard();
}

void PvPRankingPanel::Update() {
    // GetDataFromTotalLeaderBoard clears canRequestPage at once, so resting at the end of the list
    // doesn't send a request every frame.
    if (canRequestPage && board->IsEndOfWorldInView()) GetDataFromTotalLeaderBoard();

    const int64_t secondsLeft = seasonEnd ? *seasonEnd - OnlineService::Main().UtcTime() : -1;
    // The labels are touched only when the second changes. shownSecondsLeft starts empty, which
    // equals no number, so the first frame sets them even when the end is unknown and the value is
    // -1.
    if (std::exchange(shownSecondsLeft, secondsLeft) == secondsLeft) return;
    const std::string countdown = CountdownText(secondsLeft);
    for (Text* text : endDateTexts) {
        text->text = countdown;
        text->GetNode()->Parent()->SetActive(!countdown.empty());
    }
}

// Gives an empty text for a negative time, which makes Update hide the labels. From a full day up
// it counts whole days, rounded down: 90061 s is 1 day. Below that it is a clock: 3725 s becomes
// 01:02:05.
std::string PvPRankingPanel::CountdownText(int64_t secondsLeft) {
    if (secondsLeft < 0) return "";
    if (secondsLeft >= Clock::secondsPerDay)
        return UILocalization::GetLocalizedValue("lb_pvp_ends_in_days", secondsLeft / Clock::secondsPerDay);
    return UILocalization::GetLocalizedValue(
        "lb_pvp_ends_in",
        FormatText("{0:00}:{1:00}:{2:00}", {secondsLeft / 3600, secondsLeft / 60 % 60, secondsLeft % 60}));
}

void PvPRankingPanel::ReadLeaderBoard() {
    // Must come before the requests, because WhenRead copies the count when it wraps a handler.
    ++readCount;
    board->Clear();
    // An earlier read may still have its delay running or its box open; both must end before
    // waiting is overwritten.
    EndWaiting();
    waiting = StartCoroutine(ShowWaiting());
    GetDataFromTotalLeaderBoard();
    MyPlayFabManager::GetLeaderboardAroundMe(BoardName(), pageSize,
                                             WhenRead([this](const protocol::Board& result) { OnAroundMe(result); }));
}

// A duel shouldn't be entered before the league and the season are known.
Coroutine PvPRankingPanel::ShowWaiting() {
    co_await RealSeconds(waitingDelay);
    waitingBox = WaitingBox::Setup();
    waitingBox->ShowWaiting();
}

// Covers both stages of ShowWaiting: it stops the delay if the box isn't there yet, and hides the
// box if it is. Clearing the reference makes a repeated call harmless, which matters as answers,
// failures, new reads and OnDisable all call it.
void PvPRankingPanel::EndWaiting() {
    waiting.Stop();
    if (WaitingBox* box = std::exchange(waitingBox, nullptr)) box->HideWaiting();
}

Connection::Callback<protocol::Board> PvPRankingPanel::WhenRead(std::function<void(const protocol::Board&)> handler) {
    return [self = Ref(this), read = readCount, handler](const Response<protocol::Board>& response) {
        // An answer can arrive after the panel is destroyed, hidden or reading anew; it is then
        // dropped without a trace. The handlers capture a plain this, so the reference has to be
        // checked before they run.
        if (!self || self->readCount != read || !self->IsActiveAndEnabled()) return;
        if (!response.error) return handler(response.result);
        Log("the league wasn't read: " + response.error->message);
        self->EndWaiting();
        self->board->ShowFailure();
    };
}

void PvPRankingPanel::GetDataFromTotalLeaderBoard() {
    canRequestPage = false;
    // The next page starts after the rows already held: with 20 of them the request is for 20 more
    // from position 20.
    const protocol::BoardPage request{
        .board = BoardName(), .start = static_cast<int>(board->WorldCount()), .count = pageSize};
    MyPlayFabManager::GetLeaderboard(request, WhenRead([this](const protocol::Board& result) {
                                         board->AppendWorld(ConvertData(result));
                                         // A full page of 20 allows another request; 13 entries,
                                         // or none, end the list. After a failure the flag stays
                                         // false until ReadLeaderBoard starts over.
                                         canRequestPage = result.entries.size() >= pageSize;
                                     }));
}

void PvPRankingPanel::OnAroundMe(const protocol::Board& result) {
    EndWaiting();
    seasonEnd = result.seasonEnd;
    board->SetAroundMe(ConvertData(result));
    const std::optional<UserProfile>& own = board->OwnRow();
    // Without a row of their own the player has no score here, so the cached points stay on show
    // and no prizes are looked for.
    if (!own) return;
    PlumDataManager::SetCachedPlace(own->rank);
    PlumDataManager::SetPvPLeagueCacheValue(result.season, own->pvpScore);
    ShowPoints(own->pvpScore);
    // A GiveReward from an earlier read may still be waiting for a box to close. Left running, it
    // could offer the same prizes a second time.
    StopCoroutines();
    StartCoroutine(GiveReward(result.season, own->pvpScore));
}

void PvPRankingPanel::ShowPoints(int points) {
    card->ShowStanding(points);
    currentRewardReview->ShowStanding(points);
    const PvPRankingDatabase& ladder = PvPRankingDatabase::Instance();
    // On the last step next equals the size of the ladder, so the review of the next step is
    // hidden and the ladder isn't read past its end.
    const size_t next = ladder.Locate(points).index + 1;
    nextRewardReview->GetNode()->SetActive(next < ladder.PvPRankings.size());
    if (next < ladder.PvPRankings.size()) nextRewardReview->ShowInfo(ladder.PvPRankings[next]);
}

// The box that is open may be offering these very prizes, so what is due is only known once it has closed.
Coroutine PvPRankingPanel::GiveReward(int season, int points) {
    Reply<bool> isRead;
    PlumDataManager::ReadSettled(isRead.Callback());
    co_await isRead;
    if (!*isRead) co_return;   // another device may have been paid
    co_await Until{[] { return !BaseBox::CurrentBaseBox(); }};
    ShowSeasonSettlement(SeasonSettlement::For(season, points));
}

COMPONENT(PvPRankingPanel)
