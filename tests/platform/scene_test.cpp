#include <gtest/gtest.h>

#include <random>

#include "platform/engine.h"

namespace {

// Records the callbacks it receives.
class CallbackRecorder : public Component {
public:
    static inline std::vector<std::string> events;
    void Record(const std::string& what) { events.push_back(what + " " + GetNode()->name); }

    void OnCreate() override { Record("created"); }
    void OnEnable() override { Record("enabled"); }
    void OnDisable() override { Record("disabled"); }
    void Start() override { Record("started"); }
    void Update() override { ++frames; }
    void OnDestroy() override { Record("destroyed"); }

    Coroutine Wait(float seconds) {
        co_await Seconds(seconds);
        Record("waited");
    }
    Coroutine Leave(std::string mode) {
        co_await NextFrame();
        if (mode == "deactivate") GetNode()->SetActive(false);
        else if (mode == "destroy") GetNode()->Destroy();
        else if (mode == "end use") GetNode()->ResetForPool();
        else StopCoroutines();
        Record("left");
        co_await NextFrame();
        Record("never");
    }
    Coroutine Outer() {
        co_await Wait(0.1f);
        Record("outer");
    }
    void Ring(int times) { rings += times; }

    int frames = 0, rings = 0;
    float size = 1;
    Optional<Node*> friendly;
    Optional<CallbackRecorder*> peer;
    std::vector<Vec2> points;
    METHODS(Wait, Ring)
    PROPERTIES(Component, size, friendly, peer, points)
};
COMPONENT(CallbackRecorder)

struct SceneTest : testing::Test {
    void SetUp() override { CallbackRecorder::events.clear(); }
    void TearDown() override {
        Scene::Clear();
        EXPECT_EQ(Scene::NodeCount(), 0u);
        EXPECT_EQ(Coroutines::Count(), 0u);
        EXPECT_EQ(Tweens::Count(), 0u);
    }
    static void Run(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) Scene::AdvanceFrame(), Scene::EndFrame();
    }
    static bool Recorded(const std::string& what) {
        return std::find(CallbackRecorder::events.begin(), CallbackRecorder::events.end(), what) !=
               CallbackRecorder::events.end();
    }
    using Lines = std::vector<std::string>;
};

TEST_F(SceneTest, PropertiesLoadBeforeCallbacks) {
    auto prefab = Prefab::Read(Json::Parse(R"({
        "name": "Ship", "CallbackRecorder": {"size": 2, "friendly": "Body/Gun", "peer": "Body", "points": [[1, 2], [3, 4]]},
        "children": [
            {"name": "Body", "CallbackRecorder": {"friendly": "/Body"}, "children": [{"name": "Gun", "at": [0, 1]}]},
            {"name": "Hidden", "active": false, "CallbackRecorder": {"size": 5}}]})"),
                               "a ship");
    Node* ship = prefab->Instantiate({3, 0}, 90);
    EXPECT_EQ(ship->name, "Ship(Clone)");
    EXPECT_EQ(CallbackRecorder::events,
              (Lines{"created Ship(Clone)", "enabled Ship(Clone)", "created Body", "enabled Body"}));
    auto* witness = ship->Get<CallbackRecorder>();
    EXPECT_EQ(witness->friendly, ship->Child("Body/Gun"));
    EXPECT_EQ(witness->peer->friendly, ship->Child("Body"));
    EXPECT_EQ(witness->points[1], (Vec2{3, 4}));
    EXPECT_NEAR(witness->friendly->WorldPosition().x, 2, 1e-5f);   // local up now points left

    // A value set on an inactive component survives its OnCreate.
    ship->Child("Hidden")->Get<CallbackRecorder>()->size = 7;
    CallbackRecorder::events.clear();
    ship->Child("Hidden")->SetActive(true);
    EXPECT_EQ(CallbackRecorder::events, (Lines{"created Hidden", "enabled Hidden"}));
    EXPECT_EQ(ship->Child("Hidden")->Get<CallbackRecorder>()->size, 7);

    CallbackRecorder::events.clear();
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
        {R"({"CallbackRecorder": {"sise": 3}})", "t: t.CallbackRecorder: \"sise\" is unknown"},
        {R"({"CallbackRecorder": {"size": "big"}})", "t: t.CallbackRecorder.size: should be a number"},
        {R"({"CallbackRecorder": {"friendly": "Gun"}})", "t: t.CallbackRecorder.friendly: there is no node \"Gun\""},
    };
    for (auto [text, error] : cases) {
        int before = ErrorCount();
        Prefab::Read(Json::Parse(text), "t")->Instantiate();
        EXPECT_EQ(ErrorCount(), before + 1);
        EXPECT_EQ(LastError(), error);
    }
    EXPECT_EQ(Instantiate("Prefabs/Nobody/AtAll"), nullptr);
}

TEST_F(SceneTest, CoroutineCanStopItself) {
    for (const char* mode : {"stop", "deactivate", "destroy", "end use"}) {
        Node* node = Node::Create(mode);
        CoroutineHandle coroutine =
            node->Add<CallbackRecorder>()->StartCoroutine(node->Get<CallbackRecorder>()->Leave(mode));
        EXPECT_TRUE(coroutine.IsRunning());
        Run(0.1f);
        EXPECT_TRUE(Recorded(std::string("left ") + mode));
        EXPECT_FALSE(Recorded(std::string("never ") + mode)) << mode;
        EXPECT_FALSE(coroutine.IsRunning());
    }
}

TEST_F(SceneTest, WaitAndTweenEndInSameFrame) {
    Node* node = Node::Create("Node");
    auto* witness = node->Add<CallbackRecorder>();
    bool arrived = false;
    witness->StartCoroutine(witness->Wait(1));
    TweenWorldPosition(node, {6, 0}, 1, {.onComplete = [&] { arrived = !Recorded("waited Node"); }});
    Run(59.0f / 60);
    EXPECT_FALSE(Recorded("waited Node"));
    Run(1.0f / 60);
    EXPECT_TRUE(Recorded("waited Node") && arrived);
    EXPECT_EQ(node->WorldPosition(), (Vec2{6, 0}));

    // A coroutine resumes in the frame its nested coroutine ends; stopping the outer one stops both.
    CallbackRecorder::events.clear();
    witness->StartCoroutine(witness->Outer());
    Run(0.1f);
    EXPECT_EQ(CallbackRecorder::events, (Lines{"waited Node", "outer Node"}));
    witness->StartCoroutine(witness->Outer()).Stop();
    Run(0.5f);
    EXPECT_EQ(CallbackRecorder::events.size(), 2u);
}

TEST_F(SceneTest, ResumedTweenContinuesWhereItPaused) {
    Node* node = Node::Create("Node");
    TweenWorldPosition(node, {4, 0}, 2, {.ease = Ease::Linear});
    Run(0.5f);
    Tweens::PauseAll(*node);
    Run(1);
    EXPECT_NEAR(node->WorldPosition().x, 1, 0.001f);
    Tweens::ResumeAll(*node);
    Run(0.5f);
    EXPECT_NEAR(node->WorldPosition().x, 2, 0.001f);
}

TEST_F(SceneTest, RotationTweenTakesTheShortWay) {
    for (auto [from, to] : {std::pair{350, 10}, {10, 350}, {-170, 170}}) {
        Node* node = Node::Create("Node");
        node->SetLocalRotation(static_cast<float>(from));
        TweenLocalRotation(node, static_cast<float>(to), 1, {.ease = Ease::Linear});
        Run(0.25f);
        EXPECT_NEAR(std::abs(WrapAngle(node->LocalRotation() - static_cast<float>(from))), 5, 0.01f) << from;
        Run(0.75f);
        EXPECT_NEAR(WrapAngle(node->LocalRotation() - static_cast<float>(to)), 0, 0.01f) << from;
    }
}

TEST_F(SceneTest, CallsByNameAndCancel) {
    Node* node = Node::Create("Node");
    auto* witness = node->Add<CallbackRecorder>();
    EXPECT_TRUE(witness->Call("Ring", Json(3)));
    EXPECT_FALSE(witness->Call("Sing"));
    witness->CallRepeatedly("Wait", 0.1f, 0.1f);
    witness->CallLater([=] { witness->Ring(1); }, 0.2f);
    node->SetActive(false);
    Run(0.25f);
    EXPECT_EQ(witness->rings, 4);

    // Cancelling one method leaves other calls pending.
    node->SetActive(true);
    witness->CallLater([=] { witness->Ring(1); }, 0.3f);
    Run(0.2f);
    EXPECT_TRUE(Recorded("waited Node"));
    witness->CancelCall("Wait");
    CallbackRecorder::events.clear();
    Run(0.5f);
    EXPECT_FALSE(Recorded("waited Node"));
    EXPECT_EQ(witness->rings, 5);
    witness->CallLater([=] { witness->Ring(1); }, 0.1f);
    witness->CancelCalls();
    Run(0.2f);
    EXPECT_EQ(witness->rings, 5);

    Time::SetScale(0);
    int frames = witness->frames;
    Run(0.5f);
    EXPECT_EQ(witness->frames, frames + 30);   // Update still runs at time scale 0
}

TEST_F(SceneTest, TweenStress) {
    std::mt19937 random(7);
    std::vector<Ref<Node>> nodes;
    std::vector<Tween> tweens;
    for (int index = 0; index < 1000; ++index) {
        Node* node = nodes.emplace_back(Node::Create("Node"));
        auto onComplete = [node] { TweenLocalScale(node, 2, 0.1f); };
        tweens.push_back(index % 2 ? TweenPath(node, {{0, 0}, {1, 1}, {2, 0}}, TweenDuration::FromSpeed(3), {},
                                               {.onComplete = onComplete})
                                   : TweenLocalRotationBy(node, 720, 0.3f, {.loops = 0}));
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
