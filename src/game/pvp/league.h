#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/io/record.h"
#include "platform/scene/references.h"

// The names are stored in Data/pvp.json and are the keys of the texts that players see.
enum class RankingEnum { Iron, Bronze, Sliver, Gold, Dinamond, Hero, Elite };

enum class GiftType { NONE, COIN, GEM, Piece };

struct GiftItemData {
    GiftType giftType = GiftType::NONE;
    int Value = 0;
    bool operator==(const GiftItemData&) const = default;
    RECORD(giftType, Value)
};

// One step of the league ladder.
struct DataRewardPvPInfo {
    SpriteName icon;   // the cup
    RankingEnum league = RankingEnum::Iron;
    int rank = 1;             // within the league; 1 is the highest
    int areaPointRange = 1;   // how many points it spans
    std::vector<GiftItemData> seasonPrizes;

    std::string Title() const;   // "Gold 2", translated
    RECORD(icon, league, rank, areaPointRange, seasonPrizes)
};

// The league ladder of Data/pvp.json, from the bottom up.
struct PvPRankingDatabase {
    static const PvPRankingDatabase& Instance();

    struct Position {
        size_t index = 0;
        float percent = 0;   // of the step's range
    };
    // A total on a boundary belongs to the lower step; one beyond either end belongs to the step at that end.
    Position Locate(int points) const;
    const DataRewardPvPInfo& GetPvPRanking(int points) const { return PvPRankings.at(Locate(points).index); }
    std::string RangeText(size_t index) const;   // "101~300"
    const std::string& Badge(const DataRewardPvPInfo& step) const {
        return rankDict.at(static_cast<size_t>(step.rank - 1));
    }

    std::vector<DataRewardPvPInfo> PvPRankings;
    std::vector<SpriteName> rankDict;   // badges, by rank
    RECORD(PvPRankings, rankDict)
};

// A season, and the highest step whose prizes were granted in it.
struct SeasonPrizes {
    int season = 0, rewardIndex = 0;
    bool operator==(const SeasonPrizes&) const = default;
    RECORD(season, rewardIndex)
};

// The season that this device settled last, and others. A wrong clock can lead into those and back.
struct SettledSeasons : SeasonPrizes {
    std::vector<SeasonPrizes> left;   // the latest first
    bool operator==(const SettledSeasons&) const = default;
    RECORD_OF(SeasonPrizes, left)

    void Enter(int next);
    // Takes over what another device of the account was paid.
    void Merge(const SettledSeasons& other);
};

// What this device remembers of the league. The points themselves are the service's.
class PlumDataManager {
public:
    // The last known total of a season, from which its prizes are settled after it has ended. Only the current season's
    // and the settled one's are kept.
    static int GetPvPLeagueCacheValue(int season);
    static void SetPvPLeagueCacheValue(int season, int points);   // of the current season, as the service has told it

    // Of the current season.
    static int CachedPoints();
    static RankingEnum CachedLeague() { return PvPRankingDatabase::Instance().GetPvPRanking(CachedPoints()).league; }
    static int CachedPlace();   // from 1; 0 if unknown
    static void SetCachedPlace(int place);

    static int PvPLeagueLeaderBoardVersion();   // the season that the reward index belongs to
    static int PvPLeaderBoardRewardIndex();     // the highest step whose prizes were granted
    static SettledSeasons Settled();
    // Saves it, together with any goods granted in this frame, and stores it with the account.
    static void SetSettled(const SettledSeasons& settled);
    static void SetSettled(int season, int rewardIndex) { SetSettled({{season, rewardIndex}, {}}); }
    // Takes over what another device of the account has settled since. Call it before looking for prizes. `done` gets
    // false if the account can't be read.
    static void ReadSettled(std::function<void(bool)> done);
};

// What the player is owed for the steps reached so far, also in the season before.
struct SeasonSettlement {
    static SeasonSettlement For(int season, int points,
                                const PvPRankingDatabase& ladder = PvPRankingDatabase::Instance());

    // Grants the prizes and records that, in one write.
    void Claim() const;

    bool isNewSeason = false;
    size_t step = 0;                    // the highest one that has prizes
    std::vector<GiftItemData> prizes;   // gold and crystals, summed; empty if nothing is due

private:
    SettledSeasons after;
};
