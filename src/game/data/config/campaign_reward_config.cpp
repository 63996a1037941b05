/*
 * Works out what a campaign level pays: gold from a formula, pieces from the level's config row,
 * and crystals or a booster for the third star. The same Add helpers serve the full list, the list
 * of what remains and the result of a battle, so the amounts agree. What remains depends on the
 * saved star rating, while a battle's result depends on the saved counts of two-star and
 * three-star wins and never includes gold.
 */
#include "game/data/config/campaign_reward_config.h"

#include "game/data/config/ui_config.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"

namespace {

const UIReward firstLevels[] = {
    {ITEM_NAME::DAMAGE_BOOST, 2}, {ITEM_NAME::OVERLOAD_BOOST, 2}, {ITEM_NAME::SHIELD_BOOST, 2}};

// Reward amounts by level type.
struct Amounts {
    int normal, miniBoss, boss;

    // Every multiple of 8 is also a multiple of 4, so the boss test has to come first. For
    // crystals, level 5 gives 1, level 4 gives 2 and level 8 gives 3.
    int ForLevel(int level) const { return level % 8 == 0 ? boss : level % 4 == 0 ? miniBoss : normal; }
};
// The gold amounts serve only GetSumRewardFromLevel; the reward lists take theirs from Formula.
constexpr Amounts crystals{1, 2, 3}, gold{0, 2000, 3000}, pieces{1, 2, 3};

const LevelCfg* FindLevelConfig(int level, bool isHard) {
    const UIConfig& config = UIConfig::Instance();
    return (isHard ? config.GetLevelConfigHardMode() : config.GetLevelConfig()).GetConfig(level);
}

int PieceCount(const LevelCfg* row, int level) {
    // A sumReward of 0 means that the row sets no amount, so the level type decides, as it does
    // without a row.
    return row && row->sumReward ? row->sumReward : pieces.ForLevel(level);
}

void AddGold(std::vector<UIReward>& rewards, int level, bool isHard) {
    rewards.emplace_back(ITEM_NAME::GOLD_SMALL_AMOUNT, static_cast<float>(Formula::LevelReward(level, isHard)));
}

void AddPiece(std::vector<UIReward>& rewards, int level, bool isHard) {
    // The row names the piece to give, so without one nothing is added.
    const LevelCfg* row = FindLevelConfig(level, isHard);
    if (row) rewards.emplace_back(row->rwPeice2Star, static_cast<float>(PieceCount(row, level)));
}

void AddThirdStar(std::vector<UIReward>& rewards, int level, bool isHard) {
    // Also protects the array access below, which would start before the first element for level
    // 0.
    if (level < 1) return;
    if (!isHard && level <= 3) rewards.push_back(firstLevels[level - 1]);
    else rewards.emplace_back(ITEM_NAME::CRYSTAL_SMALL_AMOUNT, static_cast<float>(crystals.ForLevel(level)));
}

std::vector<UIReward> AllRewards(int level, bool isHard) {
    std::vector<UIReward> rewards;
    AddGold(rewards, level, isHard);
    AddPiece(rewards, level, isHard);
    AddThirdStar(rewards, level, isHard);
    return rewards;
}

std::vector<UIReward> RemainingRewards(int level, bool isHard) {
    int stars = Save().GetStarRatingByLevel(level, isHard);
    std::vector<UIReward> rewards;
    // With one star saved, the rewards for the third and second star remain. They are listed from
    // the third star down, the reverse of AllRewards.
    if (stars < 3) AddThirdStar(rewards, level, isHard);
    if (stars < 2) AddPiece(rewards, level, isHard);
    if (stars < 1) AddGold(rewards, level, isHard);
    return rewards;
}

}   // namespace

std::vector<UIReward> CampaignRewardConfig::GetAllLevelReward(int level) const { return AllRewards(level, false); }
std::vector<UIReward> CampaignRewardConfig::GetAllLevelHardModeReward(int level) const {
    return AllRewards(level, true);
}
std::vector<UIReward> CampaignRewardConfig::GetRewardLevel(int level) const { return RemainingRewards(level, false); }
std::vector<UIReward> CampaignRewardConfig::GetRewardLevelHardMode(int level) const {
    return RemainingRewards(level, true);
}

std::vector<UIReward> CampaignRewardConfig::GetRewardEndGame(int star, int level, int, bool isHard) const {
    const DataKeeper& save = Save();
    int twoStars = save.GetStarRatingCountByLevel(level, 2, isHard);
    int threeStars = save.GetStarRatingCountByLevel(level, 3, isHard);
    std::vector<UIReward> rewards;
    // A count of 1 is this win itself, so a second three-star win pays nothing.
    bool firstThree = star == 3 && threeStars == 1;
    // Jumping straight to three stars also earns the second star's pieces.
    if ((firstThree && twoStars < 1) || (star == 2 && twoStars == 1)) AddPiece(rewards, level, isHard);
    if (firstThree) AddThirdStar(rewards, level, isHard);
    return rewards;
}

int CampaignRewardConfig::GetSumRewardFromLevel(int level, ITEM_NAME item, bool isHard) const {
    if (item == ITEM_NAME::CRYSTAL_SMALL_AMOUNT) return crystals.ForLevel(level);
    if (item == ITEM_NAME::GOLD_SMALL_AMOUNT) return gold.ForLevel(level);
    // PIECE stands for whichever piece the level gives. Items other than these three yield 0.
    return item == ITEM_NAME::PIECE ? PieceCount(FindLevelConfig(level, isHard), level) : 0;
}
