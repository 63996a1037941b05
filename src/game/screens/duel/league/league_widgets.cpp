#include "game/screens/duel/league/league_widgets.h"

#include "game/core/format_text.h"
#include "game/data/static.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/screens/social/player_name.h"
#include "game/screens/social/profile_popups.h"
#include "game/services/online/avatar.h"
#include "game/services/online/flag_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "platform/ui/popup_transition.h"

namespace {

constexpr float fillDelay = 0.7f, fillTime = 0.5f;   // s
constexpr int topPlaces = 3;

void ShowPrize(Text* text, const DataRewardPvPInfo& step, GiftType type) {
    if (!text) return;
    const auto prize = std::ranges::find(step.seasonPrizes, type, &GiftItemData::giftType);
    const bool hasPrize = prize != step.seasonPrizes.end();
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
    const auto [index, percent] = ladder.Locate(points);
    ShowInfo(ladder.PvPRankings[index]);
    if (pointsText) pointsText->text = FormatAmount(points);
    if (percentText) percentText->text = FormatText("{0:0.00}%", {percent});
    if (!apSlider) return;
    progress.Stop();
    progress = TweenValue(this, apSlider->Fraction(), percent / 100, fillTime,
                          [this](float fraction) { apSlider->Set(fraction); }, {.delay = fillDelay});
}

void RankingCell::SetRankingData(const UserProfile& player) {
    shown = player;
    const bool isMine = player.id == MyPlayFabManager::AccountId();
    if (isMine && player.name.empty()) shown->name = Static::GetNickName();
    rankingNumber->text = std::to_string(player.rank);
    usernameText->text = shown->name.empty() ? player.id : ShownName(shown->name);
    usernameText->color = nameColors.at(std::min(static_cast<size_t>(player.rank - 1), nameColors.size() - 1));
    ShowAvatar(*avatarImage, player.avatar, isMine);
    flagImage->GetNode()->SetActive(FlagManager::Instance().ShowCountryFlag(*flagImage, player.country));
    topMark->SetActive(player.rank <= topPlaces);
    ownMark->SetActive(isMine);
    standing->ShowStanding(player.pvpScore);
}

void RankingCell::ShowUserInfoOther() {
    if (shown) CreateUserInfoOther::Instance().Init(*shown);
}

void RankingBoard::Clear() {
    world = aroundMe = std::nullopt;
    hasFailed = false;
    Fill();
}

void RankingBoard::AppendWorld(const std::vector<UserProfile>& players) {
    const bool isFirstPage = !world;
    if (isFirstPage) world.emplace();
    world->insert(world->end(), players.begin(), players.end());
    if (isFirstPage) Fill();
    else if (worldTab->IsOn()) list->Append(static_cast<int>(players.size()));
}

void RankingBoard::SetAroundMe(std::vector<UserProfile> players) {
    aroundMe = std::move(players);
    Fill();
}

bool RankingBoard::IsEndOfWorldInView() const {
    return IsActiveAndEnabled() && worldTab->IsOn() && list->VisibleRange().end == list->Count();
}

const UserProfile* RankingBoard::OwnRow() const {
    if (!aroundMe) return nullptr;
    const auto own = std::ranges::find(*aroundMe, MyPlayFabManager::AccountId(), &UserProfile::id);
    return own == aroundMe->end() ? nullptr : &*own;
}

void RankingBoard::GlobalOnClick() {
    Fill();
    list->ScrollToRow(0);
}

void RankingBoard::CountryOnClick() {
    Fill();
    list->ScrollToRow(OwnRow() ? static_cast<int>(OwnRow() - aroundMe->data()) : 0);
}

void RankingBoard::OnEnable() {
    aroundMeLabel->text = Translate("Around Me");
    Fill();
}

void RankingBoard::Update() {
    loading->SetActive(!ShownRows() && !hasFailed);
    failure->SetActive(!ShownRows() && hasFailed);
}

void RankingBoard::Fill() {
    if (!IsActiveAndEnabled()) return;
    list->fillRow = [this](Node& row, int index) {
        row.Get<RankingCell>()->SetRankingData(ShownRows()->at(static_cast<size_t>(index)));
    };
    list->SetCount(ShownRows() ? static_cast<int>(ShownRows()->size()) : 0);
    userCell->GetNode()->SetActive(OwnRow());
    if (OwnRow()) userCell->SetRankingData(*OwnRow());
}

COMPONENT(LeaguePage)
COMPONENT(PvPRewardReview)
COMPONENT(RankingCell)
COMPONENT(RankingBoard)
