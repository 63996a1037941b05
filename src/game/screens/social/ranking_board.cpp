/*
 * Shows two leaderboard lists in one List, with the player's own row apart from them. Data comes
 * in through AppendWorld, SetAroundMe and SetOwnRow, and Fill brings it to the screen for the tab
 * that is on. An empty optional means still loading, an empty vector means loaded without players.
 * Fill does nothing while the board is inactive, and OnEnable catches up.
 */
#include "game/screens/social/ranking_board.h"

#include "game/data/static.h"
#include "game/screens/social/player_name.h"
#include "game/screens/social/profile_popups.h"
#include "game/services/online/avatar.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/my_play_fab_manager.h"

namespace {

constexpr float listFadeTime = 0.2f;   // s

bool IsMine(const UserProfile& player) { return player.id == MyPlayFabManager::AccountId(); }

}   // namespace

// Takes a copy because it may fill in the name, and moves it into `shown` last, after everything
// else has read it.
void LeaderboardRow::Show(UserProfile player, bool isMine) {
    if (isMine && player.name.empty()) player.name = Static::GetNickName();
    ShowAvatar(*avatar, player.avatar, isMine);
    flag->GetNode()->SetActive(FlagManager::Instance().ShowCountryFlag(*flag, player.country));
    highlight->SetActive(isMine);
    name->text = ShownName(player.name);
    // With four colors, places 1 to 3 get the first three and all others the last, also a rank of
    // 0. The list of colors mustn't be empty.
    const bool hasOwnColor = player.rank > 0 && std::cmp_less(player.rank, nameColors.size());
    name->color = hasOwnColor ? nameColors[static_cast<size_t>(player.rank - 1)] : nameColors.back();
    ShowDetails(player);
    shown = std::move(player);
}

// Only the save knows the player's own ships and training.
void LeaderboardRow::ShowUserInfoOther() {
    if (!shown) return;
    CreateUserInfoOther::Instance().Init(highlight->IsActive() ? LeaderboardStatic::SetMyDataLeaderboard() : *shown);
}

void RankingBoard::Clear() {
    world = aroundMe = std::nullopt;
    own.reset();
    hasFailed = false;
    Fill();
}

void RankingBoard::AppendWorld(const std::vector<UserProfile>& players) {
    const bool isFirstPage = !world;
    if (isFirstPage) world.emplace();
    world->insert(world->end(), players.begin(), players.end());
    // Later pages are appended without a new Fill. On the other tab there is nothing to do, since
    // switching fills the list anew.
    if (isFirstPage) Fill();
    else if (worldTab->IsOn()) list->Append(static_cast<int>(players.size()));
}

void RankingBoard::SetAroundMe(std::vector<UserProfile> players) {
    const auto mine = std::ranges::find_if(players, IsMine);
    // The row and its index are taken before the move below, while `mine` still points into
    // `players`.
    own = mine == players.end() ? std::nullopt : std::optional(*mine);
    ownIndex = own ? static_cast<int>(mine - players.begin()) : 0;
    aroundMe = std::move(players);
    Fill();
}

void RankingBoard::SetOwnRow(UserProfile player) {
    own = std::move(player);
    Fill();
}

bool RankingBoard::IsEndOfWorldInView() const {
    return IsActiveAndEnabled() && worldTab->IsOn() && list->VisibleRange().end == list->Count();
}

void RankingBoard::GlobalOnClick() { SwitchList(0); }
void RankingBoard::CountryOnClick() { SwitchList(ownIndex); }

void RankingBoard::SwitchList(int firstRow) {
    // Fill reads the tab's toggle, so that must have changed already, and it sets the row count
    // that the scrolling works with.
    Fill();
    list->ScrollToRow(firstRow);
    listFade->alpha = 0;
    FadeTo(listFade, 1, listFadeTime);
}

void RankingBoard::OnEnable() {
    aroundMeLabel->text = Translate("Around Me");
    // A fade cut short by hiding the board mustn't leave the list dim.
    listFade->alpha = 1;
    Fill();
}

void RankingBoard::Update() {
    loading->SetActive(!ShownRows() && !hasFailed);
    // A failure while loading further pages stays hidden, because the rows already there are still
    // of use.
    failure->SetActive(!ShownRows() && hasFailed);
}

void RankingBoard::Fill() {
    if (!IsActiveAndEnabled()) return;
    list->fillRow = [this](Node& row, int index) {
        // Looks up the list when a row is filled, so a change of tab or data has to be followed by
        // a new count.
        const UserProfile& player = ShownRows()->at(static_cast<size_t>(index));
        row.Get<LeaderboardRow>()->Show(player, IsMine(player));
    };
    list->SetCount(ShownRows() ? static_cast<int>(ShownRows()->size()) : 0);
    myRow->GetNode()->SetActive(own.has_value());
    if (own) myRow->Show(*own, true);
}

COMPONENT(RankingBoard)
