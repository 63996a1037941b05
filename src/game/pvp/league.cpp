#include "game/pvp/league.h"

#include "game/core/format_text.h"
#include "game/core/localization_manager.h"
#include "game/data/config/rows.h"
#include "game/pvp/duel_config.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/session/ui_player_infor.h"
#include "platform/io/preferences.h"

namespace {

// Preferences, which AccountPreferences finds by the beginning of their names.
constexpr const char* settledSeasonKey = "PVP_LEAGUE_LEADER_BOARD_VERSION";
constexpr const char* rewardIndexKey = "PVP_LEADERBOARD_REWARD_INDEX";
constexpr const char* leftSeasonsKey = "PVP_LEAGUE_LEFT_SEASONS";
constexpr const char* currentSeasonKey = "PVP_LEAGUE_NEWEST_VERSION";
constexpr const char* placeKey = "PVP_LEAGUE_PLACE";

constexpr const char* accountKey = "PvPLeagueSettled";   // of the account's user data, with a copy of the first three
constexpr size_t maxLeftSeasons = 8;

std::string PointsKey(int season) { return "PVP_LEAGUE_LEADER_BOARD_VALUE_" + std::to_string(season); }

// The service tells those of any other season again.
void DropPoints(int season) {
    if (season != Preferences::Get(settledSeasonKey, 0) && season != Preferences::Get(currentSeasonKey, 0))
        Preferences::Delete(PointsKey(season));
}

void SetLocalSettled(const SettledSeasons& settled) {
    const int previous = Preferences::Get(settledSeasonKey, 0);
    Preferences::Set(settledSeasonKey, settled.season);
    Preferences::Set(rewardIndexKey, settled.rewardIndex);
    Preferences::Set(leftSeasonsKey, WriteRecord(settled.left).Write());
    DropPoints(previous);
    Preferences::SaveInBackground();
}

void KeepLatest(std::vector<SeasonPrizes>& seasons) {
    std::ranges::sort(seasons, std::greater(), &SeasonPrizes::season);
    seasons.resize(std::min(seasons.size(), maxLeftSeasons));
}

// If this fails, the next ReadSettled makes up for it.
void StoreWithAccount(const SettledSeasons& settled) {
    MyPlayFabManager::UpdateUserData(false, accountKey, WriteRecord(settled).Write(), [](bool) {});
}

}   // namespace

// The ladder

std::string DataRewardPvPInfo::Title() const {
    return FormatText("{0} {1}", {Translate(std::string(EnumName(league))), rank});
}

const PvPRankingDatabase& PvPRankingDatabase::Instance() { return DuelConfig::Instance(); }

PvPRankingDatabase::Position PvPRankingDatabase::Locate(int points) const {
    size_t index = 0;
    int upperBound = PvPRankings.at(0).areaPointRange;
    while (upperBound < points && index + 1 < PvPRankings.size()) upperBound += PvPRankings[++index].areaPointRange;
    const float missing = static_cast<float>(upperBound) - static_cast<float>(points);
    return {index,
            100 - std::clamp(missing * 100 / static_cast<float>(PvPRankings[index].areaPointRange), 0.0f, 100.0f)};
}

std::string PvPRankingDatabase::RangeText(size_t index) const {
    int below = 0;
    for (size_t lower = 0; lower < index; ++lower) below += PvPRankings[lower].areaPointRange;
    if (index > 0 && index + 1 == PvPRankings.size()) return FormatText("{0}+++", {below + 1});
    return FormatText("{0}~{1}", {index == 0 ? 0 : below + 1, below + PvPRankings[index].areaPointRange});
}

// The cache

int PlumDataManager::GetPvPLeagueCacheValue(int season) { return Preferences::Get(PointsKey(season), 0); }

void PlumDataManager::SetPvPLeagueCacheValue(int season, int points) {
    const int previous = Preferences::Get(currentSeasonKey, 0);
    Preferences::Set(PointsKey(season), points);
    Preferences::Set(currentSeasonKey, season);
    DropPoints(previous);
    Preferences::SaveSoon();
}

int PlumDataManager::CachedPoints() { return GetPvPLeagueCacheValue(Preferences::Get(currentSeasonKey, 0)); }
int PlumDataManager::CachedPlace() { return Preferences::Get(placeKey, 0); }
void PlumDataManager::SetCachedPlace(int place) { Preferences::Set(placeKey, place); }

int PlumDataManager::PvPLeagueLeaderBoardVersion() { return Preferences::Get(settledSeasonKey, 0); }
int PlumDataManager::PvPLeaderBoardRewardIndex() { return Preferences::Get(rewardIndexKey, 0); }

SettledSeasons PlumDataManager::Settled() {
    SettledSeasons settled{{PvPLeagueLeaderBoardVersion(), PvPLeaderBoardRewardIndex()}, {}};
    if (!protocol::ReadText(Preferences::Get(leftSeasonsKey, ""), settled.left)) settled.left.clear();
    return settled;
}

void PlumDataManager::SetSettled(const SettledSeasons& settled) {
    SetLocalSettled(settled);
    StoreWithAccount(settled);
}

void PlumDataManager::ReadSettled(std::function<void(bool)> done) {
    MyPlayFabManager::GetUserData(false, accountKey, [done](const MyPlayFabManager::UserValue& value) {
        SettledSeasons stored;
        if (value.text && !protocol::ReadText(*value.text, stored)) stored = {};
        stored.left.resize(std::min(stored.left.size(), maxLeftSeasons));
        SettledSeasons merged = Settled();
        merged.Merge(stored);
        if (merged != Settled()) SetLocalSettled(merged);
        if (value.isRead && merged != stored) StoreWithAccount(merged);
        done(value.isRead);
    });
}

// Prizes

void SettledSeasons::Enter(int next) {
    left.push_back(*this);
    const SeasonPrizes* known = FindRow(left, &SeasonPrizes::season, next);
    rewardIndex = known ? known->rewardIndex : 0;
    season = next;
    std::erase_if(left, [next](const SeasonPrizes& each) { return each.season == next; });
    KeepLatest(left);
}

// This device still has to settle its own season, since only it may know of the last climb there.
void SettledSeasons::Merge(const SettledSeasons& other) {
    if (season == 0) season = other.season;   // a new device
    std::vector<SeasonPrizes> paid = other.left;
    paid.push_back(other);
    for (const SeasonPrizes& each : paid) {
        int& index =
            each.season == season ? rewardIndex : FindOrAdd(left, &SeasonPrizes::season, each.season).rewardIndex;
        index = std::max(index, each.rewardIndex);
    }
    KeepLatest(left);
}

SeasonSettlement SeasonSettlement::For(int season, int points, const PvPRankingDatabase& ladder) {
    SeasonSettlement due;
    due.after = PlumDataManager::Settled();
    auto reward = [&due, &ladder](int total) {
        const size_t step = ladder.Locate(total).index;
        for (size_t index = static_cast<size_t>(due.after.rewardIndex) + 1; index <= step; ++index) {
            for (const GiftItemData& prize : ladder.PvPRankings[index].seasonPrizes) {
                if (prize.Value == 0 || (prize.giftType != GiftType::COIN && prize.giftType != GiftType::GEM)) continue;
                FindOrAdd(due.prizes, &GiftItemData::giftType, prize.giftType).Value += prize.Value;
                due.after.rewardIndex = static_cast<int>(step);
                due.step = std::max(due.step, step);
            }
        }
    };
    if (due.after.season != season) {
        reward(PlumDataManager::GetPvPLeagueCacheValue(due.after.season));
        due.isNewSeason = due.after.season < season;
        due.after.Enter(season);
    }
    reward(points);
    return due;
}

void SeasonSettlement::Claim() const {
    for (const GiftItemData& prize : prizes) {
        if (prize.giftType == GiftType::GEM) UIPlayerInfor::Instance()->AddCrystal(prize.Value);
        else UIPlayerInfor::Instance()->AddGold(prize.Value);
    }
    if (after != PlumDataManager::Settled()) PlumDataManager::SetSettled(after);
}
