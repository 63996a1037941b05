/*
 * Checks the boards, the league and its seasons through client calls, and the published settings
 * against the game's own data. The main test makes random changes both to the service and to a
 * plain sorted list, then compares pages and places after every round. The others follow single
 * scores through limits, a migration and the end of a season, where the result depends on the
 * clock and on the order of the calls.
 */
#include "backend/schema.h"
#include "backend/service_fixture.h"
#include "game/data/names.h"
#include "platform/base/clock.h"
#include "platform/base/random.h"
#include "platform/io/resources.h"

using namespace protocol;

namespace {

const std::string weakestComputer = "483A50DD234AFE";   // strength 30

// League points aren't set like other statistics but changed by a function that the service runs;
// id names the player or computer pilot whose points change.
RunFunction AddScore(int points, const std::string& id) {
    return {"AddScorePvP", WriteRecord(ScoreChange{points, id})};
}

}   // namespace

class ServiceLeaderboards : public DatabaseFixture {};
ON_EACH_DATABASE(ServiceLeaderboards)

TEST_P(ServiceLeaderboards, AgreeWithASortedListAfterRandomChanges) {
    std::vector<Client> players;
    for (int count = 0; count < 24; ++count) players.push_back(Player());
    struct Score {
        std::string id;
        int value;
    };
    std::vector<Score> model;   // of equal values, the earlier first

    // The upper bound of Int isn't included: Int(0, 22) picks players 0 to 21, and Int(0, 2) adds
    // either nothing or 511.
    Random random(3);
    for (int round = 0; round < 150; ++round) {
        Wait(1);
        // As if many others had come and gone, so that arrivals fall on and around the edges of the blocks.
        service->GetDatabase().Run("UPDATE value_counts SET arrivals = arrivals + $1", {random.Int(0, 2) * 511});
        if (round == 100) {   // migrating recounts the blocks
            UndoMigrations(service->GetDatabase());
            backend::Migrate(service->GetDatabase());
        }
        Client& player = players[random.Int(0, 22)];   // the last two never post
        const int value = random.Int(0, 5);
        player.Call(SetStatistic{"Endless", value});
        auto own = std::ranges::find(model, player.id, &Score::id);
        // Posting the same value again keeps the place. A new value goes behind those equal to it:
        // with 5, 3, 3, 1 on the board, another 3 gets index 3.
        if (own == model.end() || own->value != value) {
            if (own != model.end()) model.erase(own);
            model.insert(std::ranges::find_if(model, [&](const Score& score) { return score.value < value; }),
                         {player.id, value});
        }

        Client& reader = players[random.Int(0, 24)];
        std::vector<Score> seen = model;
        // Someone without a score still sees themselves in BoardAround, last and with 0, but isn't
        // on the pages of the board. Hence the two lists.
        if (!std::ranges::count(seen, reader.id, &Score::id)) seen.push_back({reader.id, 0});
        auto expectSlice = [](const Board& board, const std::vector<Score>& list, int first, int count) {
            // A page ends with the list: from 20 of 22 scores, five asked for give two, and a
            // start beyond the end gives none. ASSERT only leaves the lambda, so the round checks
            // HasFailure itself.
            ASSERT_EQ(std::ssize(board.entries), std::clamp<int>(std::ssize(list) - first, 0, count));
            for (const BoardEntry& entry : board.entries) {
                EXPECT_EQ(entry.position, first);
                EXPECT_EQ(entry.profile.id, list[first].id);
                EXPECT_EQ(entry.value, list[first].value);
                // Moves first on to the next entry, so this check has to stay the last one in the
                // loop.
                EXPECT_EQ(entry.profile.statistics, (std::vector{0, list[first++].value, 0, 0, 0}));
            }
        };
        const int count = random.Int(1, 12), start = random.Int(0, 24);
        const int position = static_cast<int>(std::ranges::find(seen, reader.id, &Score::id) - seen.begin());
        expectSlice(reader.Call(BoardPage{"Endless", start, count}), model, start, count);
        // The reader is in the middle unless the list ends too soon. Of 10 players, the one at 8
        // who asks for 6 would start at 8 - 3 = 5, which is moved to 10 - 6 = 4 to fill the page.
        expectSlice(reader.Call(BoardAround{"Endless", count}), seen,
                    std::max(std::min<int>(position - count / 2, std::ssize(seen) - count), 0), count);
        ASSERT_FALSE(HasFailure()) << "round " << round;
    }
    const Board friends = players[0].Call(BoardPage{"Endless", 0, 10, true});
    ASSERT_EQ(friends.entries.size(), 1u);
    EXPECT_EQ(friends.entries[0].profile.id, players[0].id);
}

TEST_P(ServiceLeaderboards, MigratingDropsValuesThatNoSaveCanHold) {
    // The limits are raised only so that the service accepts the impossible values that the
    // migration then has to remove.
    Restart({.levels = 1'000'000, .stars = 1'000'000});
    Client cheater = Player(), honest = Player();
    for (const char* board : {"Default", "Hard", "Stars", "Endless"}) {
        cheater.Call(SetStatistic{board, 1'000'000});
        honest.Call(SetStatistic{board, 128});
    }
    UndoMigrations(service->GetDatabase());
    backend::Migrate(service->GetDatabase());
    for (const char* board : {"Default", "Hard", "Stars"}) {
        EXPECT_EQ(honest.Call(BoardPage{board, 0, 10}).entries.size(), 1u) << board;
        // Having lost the value, the cheater comes second, behind the honest player. Endless has
        // no such bound, so its million stays, as the last check shows.
        EXPECT_EQ(cheater.Call(BoardAround{board, 1}).entries.at(0).position, 1) << board;
    }
    EXPECT_EQ(cheater.Call(GetProfile{}).statistics, (std::vector{0, 1'000'000, 0, 0, 0}));
}

TEST_P(ServiceLeaderboards, LeaguePointsStayWithinTheirBounds) {
    Client client = PlayerWithPilot("Ace");
    auto add = [&](int points, const std::string& id) {
        return client.Call(AddScore(points, id))["currentScore"].AsInt();
    };
    EXPECT_EQ(add(10, client.id), 10);
    // 10 - 40 stops at 0, as a player's points don't go below it.
    EXPECT_EQ(add(-40, client.id), 0);
    // This computer pilot starts with 600 points, so four defeats leave 560, 520, 480 and 440.
    // They are also the last of six changes allowed at once; the seventh is refused.
    for (int count = 1; count <= 4; ++count) EXPECT_EQ(add(-40, weakestComputer), 600 - 40 * count);
    EXPECT_EQ(client.ErrorOf(AddScore(5, client.id)), ErrorCode::TooOften);

    Wait(60);
    EXPECT_EQ(add(-40, weakestComputer), 400);
    // The pilot stays within 200 points of its 600, so the second defeat changes nothing at 400.
    EXPECT_EQ(add(-40, weakestComputer), 400);
    // Eleven wins would make 400 + 440 = 840, which stops at 800. The waits keep the calls within
    // the limit on their pace.
    for (int count = 0; count < 11; ++count) {
        Wait(10);
        add(40, weakestComputer);
    }
    EXPECT_EQ(add(1, weakestComputer), 800);
}

TEST_P(ServiceLeaderboards, ANewSeasonFollowsFromTheClock) {
    Client client = Player();
    // Sets the first four statistics to 1 to 4. The fifth, the league, only changes through
    // AddScore.
    for (int index = 0; index < 4; ++index) client.Call(SetStatistic{statisticNames[index], index + 1});
    client.Call(AddScore(40, client.id));
    client.Call(AddScore(-40, weakestComputer));
    EXPECT_EQ(client.Call(GetProfile{}).statistics, (std::vector{1, 2, 3, 4, 40}));
    EXPECT_EQ(client.Call(BoardPage{"Default", 0, 50}).entries.size(), 1u) << "computer pilots only duel";

    const Board first = client.Call(BoardAround{"PvPLeague", 2});
    EXPECT_EQ(first.seasonEnd, 1'701'648'000);   // 2023-12-04
    // The last second still belongs to the old season, and seasonEnd itself to the next. No job
    // runs in between; the service works the season out when it is asked.
    Clock::Set(static_cast<int>(first.seasonEnd) - 1);
    EXPECT_EQ(client.Call(BoardAround{"PvPLeague", 2}).season, 1);

    Clock::Advance(1);
    const Board second = client.Call(BoardAround{"PvPLeague", 2});
    EXPECT_EQ(second.season, 2);
    EXPECT_EQ(second.seasonEnd, first.seasonEnd + 28 * Clock::secondsPerDay);
    ASSERT_EQ(second.entries.size(), 2u);
    // The computer pilot is back at 600 after its defeat in the first season. The player has 0
    // again and is behind twenty computer pilots, at position 20 counted from 0, with the other
    // statistics unchanged.
    EXPECT_EQ(second.entries[0].value, 600);
    EXPECT_EQ(second.entries[1].position, 20);
    EXPECT_EQ(second.entries[1].profile.statistics, (std::vector{1, 2, 3, 4, 0}));
    EXPECT_EQ(client.Call(AddScore(5, client.id)), WriteRecord(LeagueScore{5, 2}));
}

TEST(PublishedFile, AgreesWithTheGame) {
    const auto published =
        backend::Published::Read(Json::Load(FindResource("Service/published.json")), "published.json");
    const Json pvp = Json::Load(FindResource("Data/pvp.json"));

    // Equal numbers, and a match for each opponent of the game, so neither side may have one that
    // the other lacks.
    EXPECT_EQ(published.league.computerPilots.size(), pvp["simulatedOpponents"].Size());
    for (const Json& opponent : pvp["simulatedOpponents"].Items()) {
        const auto* pilot = published.FindComputerPilot(opponent["idFake"].AsString());
        ASSERT_TRUE(pilot) << opponent.Write();
        EXPECT_EQ(pilot->name, opponent["nameFake"].AsString());
        EXPECT_EQ(pilot->avatar, opponent["urlAvatarFake"].AsString());
        EXPECT_EQ(pilot->country, "US");   // as on their cards in a duel
        EXPECT_EQ(pilot->strength, opponent["radioAI"].AsInt());
    }
    // The service refuses changes above the largest stake, so no duel that the game offers may be
    // played for more.
    for (const Json& entry : pvp["entryButton"].Items())
        EXPECT_LE(entry["pvpPoint"].AsInt(), published.league.largestStake);
    for (const auto& [code, content] : published.giftCodes) {
        // A gift is a list such as GOLD_SMALL_AMOUNT-5, separated by semicolons. The part before
        // the dash has to be an item that the game knows.
        std::istringstream items(content);
        for (std::string item; std::getline(items, item, ';');)
            EXPECT_TRUE(EnumValue<ITEM_NAME>(item.substr(0, item.find('-')))) << code << ": " << item;
    }
}
