#include <gtest/gtest.h>

#include "game/core/ulvo.h"
#include "game/data/game_data.h"
#include "game/pvp/battle/game_scene.h"
#include "game/pvp/coop_online_data.h"
#include "game/pvp/duel_config.h"
#include "game/pvp/player_properties.h"
#include "game/pvp/simulated_opponent.h"
#include "game/services/online/context.h"
#include "harness/world.h"
#include "platform/io/preferences.h"
#include "platform/io/text_container.h"

using namespace std::string_literals;

namespace {

const OnlinePlayerInfor zoe{"Zoë", "avatar-07",       Country::ZW, 2480, 10, 3,           46'800,
                            1240,  RankingEnum::Hero, 146,         5,    2,  {31, 4, -1}, 1};

struct Small {
    static constexpr const char* className = "S";
    std::string s;
    std::array<int, 1> a{};
    RECORD(s, a)
};

TEST(ObjectStream, WritesThePublishedLayout) {
    const std::string text(200, 'x');
    const std::string expected =
        "\0\1\0\0\0\xFF\xFF\xFF\xFF\1\0\0\0\0\0\0\0"s   // header
        "\x0C\2\0\0\0\x09Skyrovant"                     // library
        "\5\1\0\0\0\1S\2\0\0\0\1s\1a\1\7\x08\2\0\0\0"   // class
        "\6\3\0\0\0\xC8\1" +
        text +
        "\x09\4\0\0\0"s                                   // reference
        "\x0F\4\0\0\0\1\0\0\0\x08\xFE\xFF\xFF\xFF\x0B";   // array, end
    EXPECT_EQ(Ulvo::ObjectToByteArray(Small{text, {-2}}), expected);
    EXPECT_EQ(Ulvo::ByteArrayToObject<Small>(expected).value().s, text);
}

TEST(PlayerRecord, SurvivesTheTripAndNothingElseReadsAsOne) {
    const std::string bytes = Ulvo::ObjectToByteArray(zoe);
    auto read = [](const std::string& input) { return Ulvo::ByteArrayToObject<OnlinePlayerInfor>(input); };
    EXPECT_EQ(read(bytes), zoe);
    for (const std::string& other : {bytes + '\0', PackText("text"), Ulvo::ObjectToByteArray(Small{})})
        EXPECT_FALSE(read(other));
    for (size_t index = 0; index < bytes.size(); ++index) {
        EXPECT_FALSE(read(bytes.substr(0, index))) << index;
        std::string damaged = bytes;
        damaged[index] = static_cast<char>(~damaged[index]);
        EXPECT_NE(read(damaged), zoe) << index;
    }
}

TEST(PlayerRecord, ImpossibleValuesAreRefused) {
    using Change = void (*)(OnlinePlayerInfor&);
    const Change changes[] = {
        [](auto& infor) { infor.life = 4; },
        [](auto& infor) { infor.score = -1; },
        [](auto& infor) { infor.shipID[0] = 32; },
        [](auto& infor) { infor.shipID[2] = 5; },
        [](auto& infor) { infor.countryCode = Country{250}; },
        [](auto& infor) { infor.onlineRank = RankingEnum{7}; },
        [](auto& infor) { infor.playerName = "two\nlines"; },
        [](auto& infor) { infor.playerName = "\xC3"; },
        [](auto& infor) { infor.playerName = std::string(33, 'W'); },
    };
    OnlinePlayerInfor received;
    EXPECT_FALSE(protocol::Read(WriteValue(zoe), received));
    for (Change change : changes) {
        OnlinePlayerInfor sent = zoe;
        change(sent);
        EXPECT_TRUE(protocol::Read(WriteValue(sent), received)) << &change - changes;
        EXPECT_EQ(received, zoe);
    }
}

TEST(PlayerRecord, HasTheTypedNameOrElseThatOfThePilotAccount) {
    World world;
    auto name = [] { return OnlinePlayerInfor::OfLocalPlayer().playerName; };
    EXPECT_EQ(name(), "No Name");
    Preferences::Set("FacebookUserName", "Ines");
    Context::CurrentUserPlayfabProfile() = {.displayName = "Ines"};
    EXPECT_EQ(name(), "Ines");
    Save().SetPlayerFbName("Juno");
    EXPECT_EQ(name(), "Juno");
}

TEST(PlayerProperties, MergeKeepsMissingKeysAndStopsAtABadOne) {
    OnlinePlayerProperties player{.infor = zoe, .PlayerLive = 3, .PlayerScore = 10};
    MergePropertyTable(Json::Parse(R"({"PlayerScore": 20, "PlayerLive": "2", "PlayerStatus": 4, "other": 1})"), player);
    EXPECT_EQ(player.status, PlayerOnlineStatus::PlayGame);
    EXPECT_EQ(player.infor, zoe);
    EXPECT_EQ(player.PlayerLive, 3);
    EXPECT_EQ(player.PlayerScore, 10);

    Coop_PlayerOnlineData sent{.isPause = true, .isRematch = true, .item = 7, .coopstate = {1, 2}}, received;
    MergePropertyTable(ToPropertyTable(sent), received);
    EXPECT_FALSE(received.isRematch);
    received.isRematch = true;
    EXPECT_EQ(ToPropertyTable(received), ToPropertyTable(sent));
}

TEST(ScoreBar, ShowsThePlayersShare) {
    World world;
    OnlineGameData& match = OnlineGameData::Instance();
    for (auto [mine, theirs, ratio] : {std::tuple{0, 0, 0.5f}, {0, 50, 0.f}, {50, 0, 1.f}, {300, 100, 0.75f}}) {
        match.MyPlayerProperties.infor.score = mine;
        match.OtherPlayerProperties.infor.score = theirs;
        EXPECT_EQ(OnlinePlayerScoreBarUI::Ratio(), ratio);
    }
    match.OtherPlayerProperties.status = PlayerOnlineStatus::Disconnect;
    EXPECT_EQ(OnlinePlayerScoreBarUI::Ratio(), 1);
}

TEST(SimulatedOpponent, SuitsTheLeague) {
    World world;
    OnlineGameData& match = OnlineGameData::Instance();
    for (auto [league, weakest, strongest] : {std::tuple{RankingEnum::Iron, 30, 60}, {RankingEnum::Elite, 80, 110}}) {
        std::set<int> strengths;
        for (int draw = 0; draw < 200; ++draw) {
            SimulatedOpponent::Choose(match, league, Random::gameplay);
            strengths.insert(match.ratioFake);
            OnlinePlayerInfor infor;
            ASSERT_FALSE(protocol::Read(WriteValue(match.OtherPlayerProperties.infor), infor));
            ASSERT_NE(infor.countryCode, Country::NONE);
            ASSERT_TRUE(protocol::IsValidAvatar(infor.avatarID));
        }
        EXPECT_EQ(*strengths.begin(), weakest);
        EXPECT_EQ(*strengths.rbegin(), strongest);
    }
}

TEST(SimulatedOpponent, StaysJustAheadAndLosesLivesByItsStrength) {
    constexpr int matches = 200;
    auto livesLeft = [](int strength) {
        int lives = 0;
        std::set<int> finalLeads;
        for (uint64_t seed = 0; seed < matches; ++seed) {
            OnlinePlayerProperties self{.infor = {.life = 3}};
            SimulatedOpponent opponent(self, strength, Random(seed));
            int score = 0;
            for (int second = 0; second < 185; ++second) {
                const int before = self.PlayerScore;
                if (second % 5 > 0) score += 600;
                opponent.Tick(static_cast<float>(second), score, true);
                EXPECT_GE(self.PlayerScore, before);
                EXPECT_GE(self.PlayerScore, score);
                EXPECT_LE(self.PlayerScore, score * std::max(strength, 100) / 100 + 150);
            }
            EXPECT_EQ(self.infor.score, self.PlayerScore);
            finalLeads.insert(self.PlayerScore - score);
            lives += self.infor.life;
        }
        EXPECT_GT(finalLeads.size(), matches / 4u);   // no result is like the others
        return lives;
    };
    EXPECT_LT(livesLeft(30), matches);
    EXPECT_GT(livesLeft(90), 5 * matches / 2);
    EXPECT_EQ(livesLeft(100), 3 * matches);
    EXPECT_EQ(livesLeft(110), 3 * matches);
}

}   // namespace
