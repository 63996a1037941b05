#include "game/pvp/simulated_opponent.h"

#include "game/data/save/data_keeper.h"
#include "game/pvp/duel_config.h"

namespace {

struct Range {
    int from, to;   // both included
};

// By league: the rows of the computer pilots, and their highest power.
struct LeagueOpponents {
    Range row, powerMax;
};
constexpr LeagueOpponents leagues[] = {
    {{0, 6}, {10, 10}},  {{0, 6}, {10, 11}},  {{0, 9}, {10, 14}},   {{5, 11}, {10, 16}},
    {{5, 12}, {14, 15}}, {{7, 16}, {15, 19}}, {{10, 19}, {20, 20}},
};

// Each step is decided once, at a random time. It costs lives if the roll reaches the pilot's strength.
struct LifeStep {
    Range seconds, roll;
    int livesLeft;
};
constexpr LifeStep lifeSteps[] = {{{20, 39}, {10, 99}, 2}, {{60, 99}, {20, 99}, 1}, {{100, 119}, {0, 49}, 0}};

constexpr float longestTick = 3;   // s, on a slow device

}   // namespace

void SimulatedOpponent::Choose(OnlineGameData& match, RankingEnum league, Random& random) {
    auto draw = [&](Range range) { return random.Int(range.from, range.to + 1); };
    const OnlinePlayerInfor& player = match.MyPlayerProperties.infor;
    const LeagueOpponents& opponents = leagues[static_cast<size_t>(league)];
    const ComputerPilot& pilot = DuelConfig::Instance().simulatedOpponents.at(static_cast<size_t>(draw(opponents.row)));
    const int strength = pilot.radioAI;
    match.isAI = true;
    match.ratioFake = strength;

    OnlinePlayerProperties& self = match.OtherPlayerProperties = {};
    self.IdPlayfab = pilot.idFake;
    self.countryCode = Country::US;
    self.PlayerPowerMax = draw(opponents.powerMax);
    self.PlayerShip = draw(strength >= 90 ? Range{12, 15} : Range{0, 11});
    self.infor = {.playerName = pilot.nameFake,
                  .avatarID = pilot.urlAvatarFake,
                  .countryCode = self.countryCode,
                  .maxPower = player.maxPower * (strength + 330) / 400,   // 90 % to 110 % of the player's
                  .maxLevel = 10,
                  .onlineRank = match.MyPvPLeague,
                  .life = OnlineGameData::Online_Live};
    self.infor.shipID = {self.PlayerShip, strength > 70 ? draw({-1, 4}) : -1, strength > 90 ? draw({0, 4}) : -1};
    self.infor.onlineLeague = draw({50, 199});
    self.infor.onlineAreaPoint = player.onlineAreaPoint + draw({0, 30});
}

void SimulatedOpponent::Tick(float seconds, int playerScore, bool hasEnemies) {
    int& score = self.PlayerScore;
    // Like a player, it plays on while this game is suspended, but not during the count-down: an enemy a second.
    const float gap = seconds - std::max<float>(std::exchange(lastTickTime, seconds), OnlineGameData::startCountDown);
    if (gap > longestTick) score += static_cast<int>(gap) * DataKeeper::scoreEnemy;

    if (std::exchange(lastPlayerScore, playerScore) != playerScore) {
        if (strength < 100) DecideLives(seconds);
        FollowScore(playerScore);
    } else if (hasEnemies && Draw(0, 99) >= strength) {
        score += Draw(1, 49) * strength / 100;
    }
    self.infor.score = score;

    if (seconds - lastPowerTime < static_cast<float>(Draw(6, 11))) return;
    lastPowerTime = seconds;
    self.PlayerPower += Draw(1, 2);
}

void SimulatedOpponent::DecideLives(float seconds) {
    for (size_t index = 0; const LifeStep& step : lifeSteps) {
        bool& isDecided = isLifeDecided[index++];
        if (isDecided || seconds < static_cast<float>(Draw(step.seconds.from, step.seconds.to))) continue;
        isDecided = true;
        if (Draw(step.roll.from, step.roll.to) >= strength) self.PlayerLive = self.infor.life = step.livesLeft;
    }
}

// A pilot above 100 % pulls ahead, but by no more than its strength; compounded, its score would double every few
// seconds.
void SimulatedOpponent::FollowScore(int playerScore) {
    int& score = self.PlayerScore;
    const int scaled = std::min(score, playerScore) * strength / 100;
    score = std::max(score, std::max(playerScore, scaled) + Draw(0, 99));
}
