#include <gtest/gtest.h>

#include <random>

#include "platform/engine.h"

namespace {

// Records the callbacks it receives.
class Witness : public Component {
public:
    static inline std::vector<std::string> events;
    void Record(const std::string& what) { events.push_back(what + " " + GetNode()->name); }

    void Created() override { Record("created"); }
    void Enabled() override { Record("enabled"); }
    void Disabled() override { Record("disabled"); }
    void Started() override { Record("started"); }
    void Frame() override { ++frames; }
    void Destroyed() override { Record("destroyed"); }

    Routine Wait(float seconds) {
        co_await Seconds(seconds);
        Record("waited");
    }
    Routine Leave(std::string mode) {
        co_await NextFrame();
        if (mode == "deactivate") GetNode()->SetActive(false);
        else if (mode == "destroy") GetNode()->Destroy();
        else if (mode == "end use") GetNode()->EndUse();
        else StopRoutines();
        Record("left");
        co_await NextFrame();
        Record("never");
    }
    Routine Outer() {
        co_await Wait(0.1f);
        Record("outer");
    }
    void Ring(int times) { rings += times; }

    int frames = 0, rings = 0;
    float size = 1;
    Node* friendly = nullptr;
    Witness* peer = nullptr;
    std::vector<Vec2> points;
    CALLED(Wait, Ring)
    AUTHORED(Component, size, friendly, peer, points)
};
COMPONENT(Witness)

struct SceneTest : testing::Test {
    void SetUp() override { Witness::events.clear(); }
    void TearDown() override {
        Stage::Clear();
        EXPECT_EQ(Stage::NodeCount(), 0u);
        EXPECT_EQ(Routines::Count(), 0u);
        EXPECT_EQ(Tweens::Count(), 0u);
    }
    static void Run(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) Stage::AdvanceFrame(), Stage::EndFrame();
    }
    static bool Recorded(const std::string& what) {
        return std::find(Witness::events.begin(), Witness::events.end(), what) != Witness::events.end();
    }
    using Lines = std::vector<std::string>;
};

TEST_F(SceneTest, PropertiesLoadBeforeCallbacks) {
    auto prefab = Template::Read(Json::Parse(R"({
        "name": "Ship", "Witness": {"size": 2, "friendly": "Body/Gun", "peer": "Body", "points": [[1, 2], [3, 4]]},
        "children": [
            {"name": "Body", "Witness": {"friendly": "/Body"}, "children": [{"name": "Gun", "at": [0, 1]}]},
            {"name": "Hidden", "active": false, "Witness": {"size": 5}}]})"),
                                 "a ship");
    Node* ship = prefab->Copy({3, 0}, 90);
    EXPECT_EQ(ship->name, "Ship(Clone)");
    EXPECT_EQ(Witness::events, (Lines{"created Ship(Clone)", "enabled Ship(Clone)", "created Body", "enabled Body"}));
    auto* witness = ship->Get<Witness>();
    EXPECT_EQ(witness->friendly, ship->Child("Body/Gun"));
    EXPECT_EQ(witness->peer->friendly, ship->Child("Body"));
    EXPECT_EQ(witness->points[1], (Vec2{3, 4}));
    EXPECT_NEAR(witness->friendly->Position().x, 2, 1e-5f);   // local up now points left

    // A value set on an inactive component survives its OnCreate.
    ship->Child("Hidden")->Get<Witness>()->size = 7;
    Witness::events.clear();
    ship->Child("Hidden")->SetActive(true);
    EXPECT_EQ(Witness::events, (Lines{"created Hidden", "enabled Hidden"}));
    EXPECT_EQ(ship->Child("Hidden")->Get<Witness>()->size, 7);

    Witness::events.clear();
    ship->Destroy();
    Run(1.0f / 60);
    EXPECT_TRUE(Recorded("disabled Hidden") && Recorded("destroyed Body") && Recorded("destroyed Ship(Clone)"));
}

TEST_F(SceneTest, PrefabErrorsNameFileAndKey) {
    struct {
        const char* text;
        const char* error;
    } cases[] = {
        {R"({"Nobody": {}})", "t: Nobody: there is no such component"},
        {R"({"colour": 3})", "t: colour: is unknown"},
        {R"({"Witness": {"sise": 3}})", "t: t.Witness: \"sise\" is unknown"},
        {R"({"Witness": {"size": "big"}})", "t: t.Witness.size: should be a number"},
        {R"({"Witness": {"friendly": "Gun"}})", "t: t.Witness.friendly: there is no node \"Gun\""},
    };
    for (auto [text, error] : cases) {
        int before = FaultCount();
        Template::Read(Json::Parse(text), "t")->Copy();
        EXPECT_EQ(FaultCount(), before + 1);
        EXPECT_EQ(LastFault(), error);
    }
    EXPECT_EQ(Copy("Prefabs/Nobody/AtAll"), nullptr);
}

TEST_F(SceneTest, CoroutineCanStopItself) {
    for (const char* mode : {"stop", "deactivate", "destroy", "end use"}) {
        Node* node = Node::Make(mode);
        Running routine = node->Add<Witness>()->Start(node->Get<Witness>()->Leave(mode));
        EXPECT_TRUE(routine.IsRunning());
        Run(0.1f);
        EXPECT_TRUE(Recorded(std::string("left ") + mode));
        EXPECT_FALSE(Recorded(std::string("never ") + mode)) << mode;
        EXPECT_FALSE(routine.IsRunning());
    }
}

TEST_F(SceneTest, WaitAndTweenEndInSameFrame) {
    Node* node = Node::Make("Node");
    auto* witness = node->Add<Witness>();
    bool arrived = false;
    witness->Start(witness->Wait(1));
    MoveTo(node, {6, 0}, 1, {.then = [&] { arrived = !Recorded("waited Node"); }});
    Run(59.0f / 60);
    EXPECT_FALSE(Recorded("waited Node"));
    Run(1.0f / 60);
    EXPECT_TRUE(Recorded("waited Node") && arrived);
    EXPECT_EQ(node->Position(), (Vec2{6, 0}));

    // A coroutine resumes in the frame its nested coroutine ends; stopping the outer one stops both.
    Witness::events.clear();
    witness->Start(witness->Outer());
    Run(0.1f);
    EXPECT_EQ(Witness::events, (Lines{"waited Node", "outer Node"}));
    witness->Start(witness->Outer()).Stop();
    Run(0.5f);
    EXPECT_EQ(Witness::events.size(), 2u);
}

TEST_F(SceneTest, CallsByNameAndCancel) {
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
    EXPECT_EQ(witness->frames, frames + 30);   // Update still runs at time scale 0
}

TEST_F(SceneTest, TweenStress) {
    std::mt19937 random(7);
    std::vector<Ref<Node>> nodes;
    std::vector<Tween> tweens;
    for (int index = 0; index < 1000; ++index) {
        Node* node = nodes.emplace_back(Node::Make("Node"));
        auto onComplete = [node] { ScaleTo(node, 2, 0.1f); };
        tweens.push_back(index % 2 ? MoveAlong(node, {{0, 0}, {1, 1}, {2, 0}}, Pace::Speed(3), {}, {.then = onComplete})
                                   : TurnBy(node, 720, 0.3f, {.loops = 0}));
    }
    for (int frame = 0; frame < 60; ++frame) {
        Run(1.0f / 60);
        for (int kill = 0; kill < 40; ++kill) {
            size_t index = random() % 1000;
            if (kill % 4 == 0) tweens[index].Stop();
            else if (kill % 4 == 1) tweens[index].Finish();
            else if (kill % 4 == 2) tweens[index].Pause();   // never resumed
            else if (nodes[index]) nodes[index]->Destroy();
        }
    }
}

}   // namespace
