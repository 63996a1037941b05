#include "game/pvp/league.h"

#include "game/core/format_text.h"
#include "game/core/localization_manager.h"
#include "game/pvp/duel_config.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/session/ui_player_infor.h"
#include "platform/io/preferences.h"

namespace {

// Preferences, which AccountPreferences finds by the beginning of their names.
constexpr const char* settledSeasonKey = "PVP_LEAGUE_LEADER_BOARD_VERSION";
constexpr const char* rewardIndexKey = "PVP_LEADERBOARD_REWARD_INDEX";
constexpr const char* newestSeasonKey = "PVP_LEAGUE_NEWEST_VERSION";
constexpr const char* placeKey = "PVP_LEAGUE_PLACE";

constexpr const char* accountKey = "PvPLeagueSettled";   // of the account's user data

// The account's copy of the first two preferences.
struct Settled {
    int season = 0, rewardIndex = 0;
    auto operator<=>(const Settled&) const = default;
    RECORD(season, rewardIndex)
};

Settled LocalSettled() { return {Preferences::Get(settledSeasonKey, 0), Preferences::Get(rewardIndexKey, 0)}; }

void SetLocalSettled(const Settled& settled) {
    Preferences::Set(settledSeasonKey, settled.season);
    Preferences::Set(rewardIndexKey, settled.rewardIndex);
    Preferences::SaveInBackground();
}

// If this fails, the next ReadSettled makes up for it.
void StoreWithAccount(const Settled& settled) {
    MyPlayFabManager::UpdateUserData(false, accountKey, WriteRecord(settled).Write(), [](bool) {});
}

std::string PointsKey(int season) { return "PVP_LEAGUE_LEADER_BOARD_VALUE_" + std::to_string(season); }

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
    Preferences::Set(PointsKey(season), points);
    Preferences::Set(newestSeasonKey, std::max(season, Preferences::Get(newestSeasonKey, 0)));
    Preferences::SaveSoon();
}

int PlumDataManager::CachedPoints() { return GetPvPLeagueCacheValue(Preferences::Get(newestSeasonKey, 0)); }
int PlumDataManager::CachedPlace() { return Preferences::Get(placeKey, 0); }
void PlumDataManager::SetCachedPlace(int place) { Preferences::Set(placeKey, place); }

int PlumDataManager::PvPLeagueLeaderBoardVersion() { return Preferences::Get(settledSeasonKey, 0); }
int PlumDataManager::PvPLeaderBoardRewardIndex() { return Preferences::Get(rewardIndexKey, 0); }

void PlumDataManager::SetSettled(int season, int rewardIndex) {
    SetLocalSettled({season, rewardIndex});
    StoreWithAccount({season, rewardIndex});
}

void PlumDataManager::ReadSettled(std::function<void(bool)> done) {
    MyPlayFabManager::GetUserData(false, accountKey, [done](const MyPlayFabManager::UserValue& value) {
        Settled stored;
        if (value.text && !protocol::ReadText(*value.text, stored)) stored = {};
        if (const Settled local = LocalSettled(); local < stored) SetLocalSettled(stored);
        else if (value.isRead && stored < local) StoreWithAccount(local);
        done(value.isRead);
    });
}

// Prizes

SeasonSettlement SeasonSettlement::For(int season, int points, const PvPRankingDatabase& ladder) {
    const int settledSeason = PlumDataManager::PvPLeagueLeaderBoardVersion();
    SeasonSettlement due{.season = season, .isNewSeason = settledSeason < season, .prizes = {}};
    due.step = ladder.Locate(due.isNewSeason ? PlumDataManager::GetPvPLeagueCacheValue(settledSeason) : points).index;

    const auto rewarded = static_cast<size_t>(PlumDataManager::PvPLeaderBoardRewardIndex());
    for (size_t index = rewarded + 1; index <= due.step; ++index) {
        for (const GiftItemData& prize : ladder.PvPRankings[index].seasonPrizes) {
            if (prize.Value == 0 || (prize.giftType != GiftType::COIN && prize.giftType != GiftType::GEM)) continue;
            auto sum = std::ranges::find(due.prizes, prize.giftType, &GiftItemData::giftType);
            if (sum == due.prizes.end()) due.prizes.push_back(prize);
            else sum->Value += prize.Value;
        }
    }
    return due;
}

void SeasonSettlement::Claim() const {
    if (prizes.empty() && !isNewSeason) return;
    for (const GiftItemData& prize : prizes) {
        if (prize.giftType == GiftType::GEM) UIPlayerInfor::Instance()->AddCrystal(prize.Value);
        else UIPlayerInfor::Instance()->AddGold(prize.Value);
    }
    PlumDataManager::SetSettled(season, isNewSeason ? 0 : static_cast<int>(step));
}
