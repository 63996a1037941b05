#pragma once

#include "game/screens/duel/league/league_widgets.h"
#include "game/screens/social/ranking_board.h"
#include "game/services/online/connection.h"
#include "game/ui/waiting_box.h"

// The league's part of the duel tab: the player's card, and the page with the leaderboards. Whenever it is shown it
// reads the player's standing, and offers the prizes that are due.
class PvPRankingPanel : public Component {
public:
    static std::string CountdownText(int64_t secondsLeft);

    void ShowBoard();

    void OnEnable() override;
    void Update() override;
    void OnDisable() override { EndWaiting(); }

private:
    void ReadLeaderBoard();
    void GetDataFromTotalLeaderBoard();
    Coroutine ShowWaiting();
    void EndWaiting();
    void OnAroundMe(const protocol::Board& result);
    void ShowPoints(int points);
    Coroutine GiveReward(int season, int points);
    // Wraps the handler of a response: it runs only on success, and only for the latest ReadLeaderBoard.
    Connection::Callback<protocol::Board> WhenRead(std::function<void(const protocol::Board&)> handler);

    Node* page = nullptr;
    RankingBoard* board = nullptr;
    PvPRewardReview *card = nullptr, *currentRewardReview = nullptr, *nextRewardReview = nullptr;
    std::vector<Text*> endDateTexts;   // each hides with its parent

    CoroutineHandle waiting;
    Ref<WaitingBox> waitingBox;
    int readCount = 0;
    bool canRequestPage = false;        // there may be more, and none is on its way
    std::optional<int64_t> seasonEnd;   // UTC
    std::optional<int64_t> shownSecondsLeft;
    PROPERTIES(Component, page, board, card, currentRewardReview, nextRewardReview, endDateTexts)
};
