#include <gtest/gtest.h>

#include <random>

#include "platform/engine.h"

namespace {

// Writes down what it is told.
class Witness : public Component {
public:
    static inline std::vector<std::string> told;
    void Tell(const std::string& what) { told.push_back(what + " " + GetNode()->name); }

    void Created() override { Tell("created"); }
    void Enabled() override { Tell("enabled"); }
    void Disabled() override { Tell("disabled"); }
    void Started() override { Tell("started"); }
    void Frame() override { ++frames; }
    void Destroyed() override { Tell("destroyed"); }

    Routine Wait(float seconds) {
        co_await Seconds(seconds);
        Tell("waited");
    }
    Routine Leave(std::string how) {
        co_await NextFrame();
        if (how == "deactivate") GetNode()->SetActive(false);
        else if (how == "destroy") GetNode()->Destroy();
        else if (how == "end use") GetNode()->EndUse();
        else StopRoutines();
        Tell("left");
        co_await NextFrame();
        Tell("never");
    }
    Routine Whole() {
        co_await Wait(0.1f);
        Tell("whole");
    }
    void Ring(int times) { rings += times; }

    int frames = 0, rings = 0;
    float size = 1;
    Node* friendly = nullptr;
    Witness* peer = nullptr;
    std::vector<Vec2> places;
    CALLED(Wait, Ring)
    AUTHORED(Component, size, friendly, peer, places)
};
COMPONENT(Witness)

struct SceneTest : testing::Test {
    void SetUp() override { Witness::told.clear(); }
    void TearDown() override {
        Stage::Clear();
        EXPECT_EQ(Stage::NodeCount(), 0u);
        EXPECT_EQ(Routines::Count(), 0u);
        EXPECT_EQ(Tweens::Count(), 0u);
    }
    static void Run(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) Stage::AdvanceFrame(), Stage::EndFrame();
    }
    static bool Told(const std::string& what) {
        return std::find(Witness::told.begin(), Witness::told.end(), what) != Witness::told.end();
    }
    using Lines = std::vector<std::string>;
};

TEST_F(SceneTest, CopiesReadTheirValuesBeforeAnyIsTold) {
    auto whole = Template::Read(Json::Parse(R"({
        "name": "Ship", "Witness": {"size": 2, "friendly": "Body/Gun", "peer": "Body", "places": [[1, 2], [3, 4]]},
        "children": [
            {"name": "Body", "Witness": {"friendly": "/Body"}, "children": [{"name": "Gun", "at": [0, 1]}]},
            {"name": "Hidden", "active": false, "Witness": {"size": 5}}]})"),
                                "a ship");
    Node* ship = whole->Copy({3, 0}, 90);
    EXPECT_EQ(ship->name, "Ship(Clone)");
    EXPECT_EQ(Witness::told, (Lines{"created Ship(Clone)", "enabled Ship(Clone)", "created Body", "enabled Body"}));
    auto* witness = ship->Get<Witness>();
    EXPECT_EQ(witness->friendly, ship->Child("Body/Gun"));
    EXPECT_EQ(witness->peer->friendly, ship->Child("Body"));
    EXPECT_EQ(witness->places[1], (Vec2{3, 4}));
    EXPECT_NEAR(witness->friendly->Position().x, 2, 1e-5f);   // up is to the left now

    // What is set before an inactive component is created survives it.
    ship->Child("Hidden")->Get<Witness>()->size = 7;
    Witness::told.clear();
    ship->Child("Hidden")->SetActive(true);
    EXPECT_EQ(Witness::told, (Lines{"created Hidden", "enabled Hidden"}));
    EXPECT_EQ(ship->Child("Hidden")->Get<Witness>()->size, 7);

    Witness::told.clear();
    ship->Destroy();
    Run(1.0f / 60);
    EXPECT_TRUE(Told("disabled Hidden") && Told("destroyed Body") && Told("destroyed Ship(Clone)"));
}

TEST_F(SceneTest, WrongTemplatesNameFileAndKey) {
    struct {
        const char* text;
        const char* fault;
    } cases[] = {
        {R"({"Nobody": {}})", "t: Nobody: there is no such component"},
        {R"({"colour": 3})", "t: colour: is unknown"},
        {R"({"Witness": {"sise": 3}})", "t: t.Witness: \"sise\" is unknown"},
        {R"({"Witness": {"size": "big"}})", "t: t.Witness.size: should be a number"},
        {R"({"Witness": {"friendly": "Gun"}})", "t: t.Witness.friendly: there is no node \"Gun\""},
    };
    for (auto [text, fault] : cases) {
        int before = FaultCount();
        Template::Read(Json::Parse(text), "t")->Copy();
        EXPECT_EQ(FaultCount(), before + 1);
        EXPECT_EQ(LastFault(), fault);
    }
    EXPECT_EQ(Copy("Prefabs/Nobody/AtAll"), nullptr);
}

TEST_F(SceneTest, ARoutineMayEndItselfInAnyWay) {
    for (const char* how : {"stop", "deactivate", "destroy", "end use"}) {
        Node* node = Node::Make(how);
        Running routine = node->Add<Witness>()->Start(node->Get<Witness>()->Leave(how));
        EXPECT_TRUE(routine.IsRunning());
        Run(0.1f);
        EXPECT_TRUE(Told(std::string("left ") + how));
        EXPECT_FALSE(Told(std::string("never ") + how)) << how;
        EXPECT_FALSE(routine.IsRunning());
    }
}

TEST_F(SceneTest, WaitsAndMovesOfOneLengthEndTogether) {
    Node* node = Node::Make("Node");
    auto* witness = node->Add<Witness>();
    bool arrived = false;
    witness->Start(witness->Wait(1));
    MoveTo(node, {6, 0}, 1, {.then = [&] { arrived = !Told("waited Node"); }});
    Run(59.0f / 60);
    EXPECT_FALSE(Told("waited Node"));
    Run(1.0f / 60);
    EXPECT_TRUE(Told("waited Node") && arrived);
    EXPECT_EQ(node->Position(), (Vec2{6, 0}));

    // A routine that waits for a piece of itself goes on in the same frame, and a stopped whole stops its piece.
    Witness::told.clear();
    witness->Start(witness->Whole());
    Run(0.1f);
    EXPECT_EQ(Witness::told, (Lines{"waited Node", "whole Node"}));
    witness->Start(witness->Whole()).Stop();
    Run(0.5f);
    EXPECT_EQ(Witness::told.size(), 2u);
}

TEST_F(SceneTest, CallsByNameComeWhenDueAndCanBeCancelled) {
    Node* node = Node::Make("Node");
    auto* witness = node->Add<Witness>();
    EXPECT_TRUE(witness->Call("Ring", Json(3)));
    EXPECT_FALSE(witness->Call("Sing"));
    witness->CallRepeatedly("Wait", 0.1f, 0.1f);
    witness->CallLater([=] { witness->Ring(1); }, 0.2f);
    node->SetActive(false);
    Run(0.25f);
    EXPECT_EQ(witness->rings, 4);
    witness->CancelCall("Wait");
    Time::SetScale(0);
    int frames = witness->frames;
    node->SetActive(true);
    Run(0.5f);
    EXPECT_EQ(witness->frames, frames + 30);   // frames go on while the game stands still
}

TEST_F(SceneTest, AThousandMovesKilledAtRandomLeaveNothing) {
    std::mt19937 chance(7);
    std::vector<Ref<Node>> nodes;
    std::vector<Tween> tweens;
    for (int index = 0; index < 1000; ++index) {
        Node* node = nodes.emplace_back(Node::Make("Node"));
        auto again = [node] { ScaleTo(node, 2, 0.1f); };
        tweens.push_back(index % 2 ? MoveAlong(node, {{0, 0}, {1, 1}, {2, 0}}, Pace::Speed(3), {}, {.then = again})
                                   : TurnBy(node, 720, 0.3f, {.loops = 0}));
    }
    for (int frame = 0; frame < 60; ++frame) {
        Run(1.0f / 60);
        for (int kill = 0; kill < 40; ++kill) {
            size_t index = chance() % 1000;
            if (kill % 4 == 0) tweens[index].Stop();
            else if (kill % 4 == 1) tweens[index].Finish();
            else if (kill % 4 == 2) tweens[index].Pause();   // for good
            else if (nodes[index]) nodes[index]->Destroy();
        }
    }
}

}   // namespace
