/*
 * Checks that chat messages reach the subscribers of a channel in order and without gaps, and that
 * limits by account, address and bytes hold back those who send too much. Clients send and
 * subscribe through calls; the service polls for new messages about every tenth of a second and
 * sends them in the ticks after that, so the tests move time with Wait before they look at what
 * has arrived. Several tests turn limits off to look at one alone, and some look into the pipes
 * without emptying them to count who has been served.
 */
#include <numeric>

#include "backend/service_fixture.h"

using namespace protocol;

class ServiceChat : public DatabaseFixture {
protected:
    const std::string world = chatChannels[0];

    void Say(Client& speaker, int count) {
        for (int index = 0; index < count; ++index) speaker.Call(SendChat{world, "hello"});
    }
    // The numbers of the messages that arrive within a few ticks.
    std::vector<int> Hear(Client& listener) {
        // A batch holds 30 messages at most, so the 70 sent at once in the first test need at
        // least three.
        for (int tick = 0; tick < 3; ++tick) Wait(0.1);
        listener.Collect();
        std::vector<int> numbers;
        // Takes the events out of the listener, so that the next call returns only what is new.
        for (const Json& batch : std::exchange(listener.events, {})) {
            EXPECT_LE(batch["messages"].Size(), 30u);
            for (const Json& message : batch["messages"].Items())
                numbers.push_back(static_cast<int>(message["number"].AsInt()));
        }
        return numbers;
    }
    // Both ends are included: Range(6, 25) has 25 - 6 + 1 = 20 numbers.
    static std::vector<int> Range(int first, int last) {
        std::vector<int> numbers(last - first + 1);
        std::iota(numbers.begin(), numbers.end(), first);
        return numbers;
    }
};
ON_EACH_DATABASE(ServiceChat)

TEST_P(ServiceChat, ListenersGetTheLastTwentyAndThenEverythingInOrder) {
    // Zero seconds until the next one turn a limit off.
    Restart({.calls = {0, 1}, .chatTexts = {0, 1}, .chatTextsByAddress = {0, 1}});
    Client speaker = Player(), listener = Player(), guild = Player();
    guild.Call(Subscribe{chatChannels[1]});
    Say(speaker, 25);
    listener.Call(Subscribe{world});
    // Of 25 messages a new subscriber gets the last twenty, 6 to 25.
    EXPECT_EQ(Hear(listener), Range(6, 25));
    Say(speaker, 70);
    EXPECT_EQ(Hear(listener), Range(26, 95));

    listener.Call(Unsubscribe{world});
    Say(speaker, 1010);
    EXPECT_TRUE(Hear(listener).empty());
    listener.Call(Subscribe{world});
    // 95 + 1010 = 1105 messages exist by now. Subscribing again starts with the last twenty and
    // doesn't deliver what was said in between.
    EXPECT_EQ(Hear(listener), Range(1086, 1105));
    EXPECT_TRUE(Hear(guild).empty());
    EXPECT_EQ(service->GetDatabase().Run("SELECT COUNT(*) FROM chat")[0].Int(0), 1000);
}

TEST_P(ServiceChat, TheServiceNamesTheSenderAndLimitsThePace) {
    Client speaker = PlayerWithPilot("Ace");
    speaker.Call(Subscribe{world});
    // Written by hand to add a sender and a name that the call doesn't have. The service must
    // ignore them and fill in the account and pilot of the connection.
    speaker.SendText(R"({"call": "sendChat", "channel": ")" + world +
                     R"(", "text": "hi", "sender": "X", "name": "Admin"})");
    Wait(0.1);
    Wait(0.1);
    speaker.Collect();
    ASSERT_EQ(speaker.events.size(), 1u);
    EXPECT_EQ(speaker.events[0]["messages"][0], WriteRecord(ChatMessage{1, speaker.id, "Ace", AvatarName(3), "hi"}));

    // With the text above these are three at once, so the next is refused; four seconds later one
    // more is possible.
    Say(speaker, 2);
    EXPECT_EQ(speaker.ErrorOf(SendChat{world, "spam"}), ErrorCode::TooOften);
    Wait(4);
    Say(speaker, 1);

    int heard = 0;
    // Thirty accounts with three texts each make 90 tries, none beyond its account's own limit, so
    // it is the address that stops them at 40.
    for (int count = 0; count < 30; ++count) {
        Client puppet = Player("farm");
        for (int text = 0; text < 3; ++text) heard += puppet.ErrorOf(SendChat{world, "spam"}) == ErrorCode::None;
    }
    EXPECT_EQ(heard, 40) << "an address with many accounts has a limit of its own";
}

TEST_P(ServiceChat, ACrowdBehindOneAddressCanChat) {
    for (const auto& [players, connections] : {std::pair(30, 100), {300, 1000}}) {
        Restart({.connections = connections, .newPlayers = players});
        std::vector<Client> crowd;
        while (std::ssize(crowd) < players) crowd.push_back(Player("school"));
        for (int round = 0; round < 3; ++round) {
            for (Client& client : crowd) {
                client.Call(SendChat{world, "hello"});
                // A round takes 20 seconds whatever the number of players: 300 of them send 900
                // texts from one address within a minute, and none may be refused.
                Wait(20.0 / players);
            }
        }
    }
}

TEST_P(ServiceChat, AnAddressPaysForWhatItsTextsMakeTheServerSend) {
    Restart({.chatTexts = {0, 1}, .chatBytesByAddress = {1.0 / 400, 3000}});
    std::vector<Client> listeners;
    auto listen = [&](int count) {
        while (std::ssize(listeners) < count) listeners.emplace_back(Player()).Call(Subscribe{world});
        Wait(0.1);
    };
    Client speaker = Player("home"), sibling = Player("home");
    listen(5);   // a text counts as 400 bytes or more to each
    // Costs 5 * 400 = 2,000 of the 3,000 bytes that the address may cause at once. The 1,000 left
    // don't pay for the sibling's text, but a channel without listeners costs next to nothing.
    speaker.Call(SendChat{world, "hello"});
    EXPECT_EQ(sibling.ErrorOf(SendChat{world, "hello"}), ErrorCode::TooOften);
    EXPECT_EQ(sibling.ErrorOf(SendChat{chatChannels[1], "nobody listens"}), ErrorCode::None);
    Player().Call(SendChat{world, "hello from elsewhere"});
    // 400 bytes a second bring back 1,200, and 1,000 + 1,200 are enough for 2,000 again.
    Wait(3);
    sibling.Call(SendChat{world, "hello"});

    listen(100);
    Wait(10);
    // A text to 100 listeners counts 40,000 bytes, more than the address can ever save up. It
    // passes when the full 3,000 are there, or a large channel would silence everybody.
    speaker.Call(SendChat{world, "one text is always possible"});
    EXPECT_EQ(speaker.ErrorOf(SendChat{world, "hello"}), ErrorCode::TooOften);
}

TEST_P(ServiceChat, ACrowdIsServedAHundredAtATime) {
    std::vector<Client> crowd;
    for (int count = 0; count < 150; ++count) crowd.emplace_back(Player()).Call(Subscribe{world});
    Say(crowd[0], 1);
    // Counts the clients with something unread in their pipes, without reading it.
    auto served = [&] {
        return std::ranges::count_if(crowd, [](Client& client) { return !client.pipe->outgoing.empty(); });
    };
    Wait(0.1);   // polls
    Wait(0.01);
    EXPECT_EQ(served(), 100);
    Wait(0.01);
    EXPECT_EQ(served(), 150);

    for (Client& client : crowd) client.Collect();
    // Long texts are limited by their bytes too, so far fewer than a hundred listeners get one in
    // a tick.
    crowd[1].Call(SendChat{world, std::string(1000, 'x')});
    Wait(0.1);
    Wait(0.01);
    EXPECT_LT(served(), 20) << "duels share a line that may be slow";
    Wait(0.1);
    EXPECT_GT(served(), 20);
}

TEST_P(ServiceChat, WhoSubscribesAgainAndAgainHoldsNobodyUp) {
    Restart({.calls = {0, 1}, .chatTexts = {0, 1}, .chatTextsByAddress = {0, 1}});
    Client speaker = Player(), listener = Player(), newcomer = Player();
    std::vector<Client> crowd;
    while (crowd.size() < 100) crowd.push_back(Player());
    // All hundred ask for the history again in every tick, which could take up all that the
    // service sends in one.
    auto tick = [&] {
        for (Client& client : crowd) client.pipe->incoming.push_back(CallText(Subscribe{world}));
        Wait(0.01);
    };
    listener.Call(Subscribe{world});
    Say(speaker, 20);
    EXPECT_EQ(Hear(listener), Range(1, 20));

    Say(speaker, 1);
    for (int count = 0; count < 12; ++count) tick();   // a poll and a tick
    // The listener's new message has to get through in spite of the crowd. It stays in the pipe
    // and is heard below, together with message 22.
    EXPECT_EQ(listener.pipe->outgoing.size(), 1u);
    newcomer.pipe->incoming.push_back(CallText(Subscribe{world}));
    tick();
    tick();
    EXPECT_EQ(newcomer.pipe->outgoing.size(), 2u) << "the response and the history";

    Say(speaker, 1);
    EXPECT_EQ(Hear(listener), Range(21, 22));
    // Twenty of history, 2 to 21, and then the new one.
    EXPECT_EQ(Hear(newcomer), Range(2, 22));
}
