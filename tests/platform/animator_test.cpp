/*
 * Plays small state machines, written as JSON in each test, on a ship built from an inline prefab,
 * and checks the poses, events and state names that come out. A test calls Use to parse a machine
 * and hand it to the animator, then Run to advance whole frames, and then reads the parts, the
 * Gunner's calls or the animator's state. Teardown also resets the time scale, which would
 * otherwise carry over into the next test.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "platform/animation/animator.h"
#include "platform/engine.h"
#include "platform/graphics/group.h"

namespace {

// Clip events call these methods by name, although the animator sits on a child of the Gunner's
// node. SwitchOff and Vanish disable or destroy the animator from inside one of its own events.
class Gunner : public Component {
public:
    std::vector<std::string> calls;
    void Shoot() { calls.push_back("shoot"); }
    void Say(std::string what) { calls.push_back(what); }
    void SwitchOff() { GetNode()->Child("Body")->Get<Animator>()->SetEnabled(false); }
    void Vanish() { GetNode()->Destroy(); }
    METHODS(Shoot, Say, SwitchOff, Vanish)
    PROPERTIES(Component)
};
COMPONENT(Gunner)

// A ship with two wings, a gun and a light that glows before a shot.
struct AnimatorTest : testing::Test {
    void SetUp() override {
        ship = Prefab::Read(Json::Parse(R"({"name": "Ship", "Gunner": {}, "children": [
            {"name": "Body", "Animator": {}, "children": [
                {"name": "wing-left", "at": [-1, 0], "turn": 5},
                {"name": "wing-right", "at": [1, 0], "scale": [-1, 1]},
                {"name": "mount", "children": [{"name": "gun", "at": [0, -0.5]}]},
                {"name": "light", "Group": {"alpha": 0.25}}]}]})"),
                            "a machine")
                   ->Instantiate();
        animator = ship->Child("Body")->Get<Animator>();
        gunner = ship->Get<Gunner>();
    }
    void TearDown() override {
        Scene::Clear();
        Time::SetScale(1);
    }
    // Comparing the error counts makes a mistake in a test's JSON fail here rather than show up
    // later as a wrong pose.
    void Use(const char* text) {
        int errors = ErrorCount();
        states = StateMachine::Read(Json::Parse(text), "states");
        EXPECT_EQ(ErrorCount(), errors);
        animator->SetMachine(*states);
    }
    Node* Part(const char* name) { return ship->FindDescendant(name); }
    float LightAlpha() { return Part("light")->Get<Group>()->alpha; }
    // Rounds to whole frames at 60 a second: 0.1 s gives 6 frames, and 1/60 s gives one in spite
    // of float error.
    static void Run(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) Scene::AdvanceFrame(), Scene::EndFrame();
    }

    Node* ship = nullptr;
    Animator* animator = nullptr;
    Gunner* gunner = nullptr;
    std::shared_ptr<const StateMachine> states;
    using Strings = std::vector<std::string>;
};

TEST_F(AnimatorTest, AnimatesAndRestoresParts) {
    Use(R"({"clips": {
        "Idle": {}, "Up": {"wing-left": {"turn": [[0.5, 30]]}},
        "Hit": {"then": "Idle", "fade": 0,
            "wing-*": {"turn": [[0.5, 30, "Linear"], [1, 30]], "x": 0.25},
            "gun": {"y": [[0.5, 0.1], [1, null]]},
            "light": {"alpha": [[0.5, 1], [1, null]], "active": [[0, true], [0.9, false]]}}}})");
    Run(0.1f);
    animator->Play("Hit");
    // The first frame after Play shows time 0, so 16 frames reach 0.25 s, half way to the keys at
    // 0.5 s. Half of 30 degrees makes 5 + 15 = 20 on the left and 0 - 15 on the right wing, which
    // its scale mirrors. Alpha is absolute, not relative: half way from 0.25 to 1 is 0.625.
    Run(15.0f / 60 + 1.0f / 60);
    EXPECT_NEAR(Part("wing-left")->LocalRotation(), 20, 1e-3f);
    EXPECT_NEAR(Part("wing-right")->LocalRotation(), -15, 1e-3f);
    EXPECT_EQ(Part("wing-left")->LocalPosition(), (Vec2{-0.75f, 0}));
    EXPECT_EQ(Part("wing-right")->LocalPosition(), (Vec2{0.75f, 0}));
    EXPECT_NEAR(LightAlpha(), 0.625f, 1e-3f);
    Run(0.7f);
    EXPECT_FALSE(Part("light")->IsActive());
    Run(0.5f);
    EXPECT_EQ(animator->State(), "Idle");
    EXPECT_EQ(Part("wing-left")->LocalRotation(), 5);
    EXPECT_EQ(Part("wing-right")->LocalPosition(), (Vec2{1, 0}));
    EXPECT_EQ(Part("gun")->LocalPosition(), (Vec2{0, -0.5f}));
    EXPECT_EQ(LightAlpha(), 0.25f);
    EXPECT_TRUE(Part("light")->IsActive());
    // Code may set a property that no clip is animating; the next clip is relative to that value.
    Part("wing-left")->SetLocalRotation(40);
    Run(0.1f);
    EXPECT_EQ(Part("wing-left")->LocalRotation(), 40);
    // Starting at the end skips the turning, so a single frame already shows 40 + 30 = 70.
    animator->Play("Up", Animator::From::End);
    Run(1.0f / 60);
    EXPECT_EQ(Part("wing-left")->LocalRotation(), 70);
}

TEST_F(AnimatorTest, HiddenPartAppearsInThePoseOfItsClip) {
    Use(R"({"clips": {
        "Idle": {}, "Charge": {"fade": 0.1, "light": {"active": true, "alpha": [[0, 0], [1, 1, "Linear"]]}}}})");
    Part("light")->SetActive(false);
    Run(0.1f);
    animator->Play("Charge");
    // The fade lasts 6 of these 12 frames. If it blended from the light's resting alpha of 0.25,
    // the first frame would be far above the limit of about 0.
    for (int frame = 0; frame < 12; ++frame) {
        Run(1.0f / 60);
        EXPECT_TRUE(Part("light")->IsActive());
        EXPECT_LE(LightAlpha(), static_cast<float>(frame) / 60 + 1e-3f) << frame;
    }
}

TEST_F(AnimatorTest, EventsFireOncePerLoop) {
    Use(R"({"clips": {
        "Fire": {"length": 0.5, "loop": true, "events": [[0.1, "Shoot"], [0, "Say", "charge"], [0.5, "Say", "end"]]},
        "Off": {"events": [[0.1, "SwitchOff"], [0.1, "Shoot"]]},
        "Vanish": {"events": [[0, "Vanish"], [0, "Shoot"]]}}})");
    Run(0.5f);   // the end event fires on the following frame
    EXPECT_EQ(gunner->calls, (Strings{"charge", "shoot"}));
    // When the loop wraps, the end of the old pass comes before the events of the new one, by time
    // and not by their place in the JSON.
    Run(0.5f);
    EXPECT_EQ(gunner->calls, (Strings{"charge", "shoot", "end", "charge", "shoot"}));
    gunner->calls.clear();
    animator->Play("Off");
    Run(0.5f);
    EXPECT_FALSE(animator->IsEnabled());
    EXPECT_TRUE(gunner->calls.empty());
    animator->SetEnabled(true);
    // The first event destroys the whole ship, so ship, animator and gunner must not be used after
    // this.
    animator->Play("Vanish");
    Run(1.0f / 60);
    EXPECT_EQ(Scene::NodeCount(), 0u);
}

// Walks through the states that all enemies share.
TEST_F(AnimatorTest, FighterStateTransitions) {
    Use(R"({"from": "Enemies/Fighter", "clips": {
        "Idle": {"wing-*": {"turn": "beat 8 0.5"}}, "Fly": {}, "Die": {}, "Stunned": {}, "Stunned2": {},
        "AttackStart2": {"length": 0.2}, "Attack2": {"length": 0.4}, "AttackEnd2": {"length": 0.2},
        "Attack1": {"length": 0.3}}})");
    struct Step {
        std::map<std::string, float> values;
        std::string trigger;
        float seconds;
        std::string state;
    };
    // Each step goes on from the state and parameters left by those before, so their order
    // matters. Attack1 lasts 0.3 s: it still plays after 0.1 s and is over 0.3 s later. Attack2 is
    // 0.4 s long but repeats until AttackLoop becomes 0. Index 7 has no clip, so that trigger
    // changes nothing.
    const Step steps[] = {
        {{{"Flying", 1}}, "", 0.1f, "Fly"},
        {{{"Flying", 0}}, "", 0.1f, "Idle"},
        {{{"AttackIndex", 1}, {"AttackLoop", 0}, {"HasStart", 1}, {"HasEnd", 1}}, "Attack", 0.1f, "Attack1"},
        {{}, "", 0.3f, "Idle"},
        {{{"AttackIndex", 2}, {"AttackLoop", 1}}, "Attack", 0.1f, "AttackStart2"},
        {{}, "", 0.2f, "Attack2/loop"},
        {{}, "", 2, "Attack2/loop"},
        {{{"AttackLoop", 0}}, "", 0.1f, "AttackEnd2"},
        {{}, "", 0.2f, "Idle"},
        {{{"AttackIndex", 7}}, "Attack", 0.1f, "Idle"},
        {{{"Stunned", 1}, {"AnimIndex", 1}}, "Stun", 3, "Stunned2"},
        {{{"Dead", 1}}, "Die", 3, "Die"},
        {{{"Dead", 0}, {"Stunned", 0}}, "", 0.1f, "Idle"},
    };
    for (const Step& step : steps) {
        for (const auto& [name, value] : step.values) animator->Set(name, value);
        if (!step.trigger.empty()) animator->Trigger(step.trigger);
        Run(step.seconds);
        EXPECT_EQ(animator->State(), step.state) << &step - steps;
    }
    // Re-enabling restarts from the initial state and keeps parameters set while disabled.
    animator->Set("Dead", 1);
    Run(0.1f);
    animator->SetEnabled(false);
    animator->Set("Dead", 0);
    animator->Set("Flying", 1);
    animator->SetEnabled(true);
    // No frame has run since SetEnabled, so the restart happens inside that call. Flying takes
    // effect in the frames after it.
    EXPECT_EQ(animator->State(), "Idle");
    Run(0.1f);
    EXPECT_EQ(animator->State(), "Fly");
}

TEST_F(AnimatorTest, ReplaceClipAndLength) {
    Use(R"({"clips": {"Idle": {"gun": {"y": 1}}, "Rage": {"length": 2.5, "gun": {"y": 2}}}})");
    const Clip* rage = states->FindClip("Rage");
    EXPECT_EQ(animator->Length("Idle"), 0);
    // The state keeps its name but plays the other clip: the gun goes to -0.5 + 2 = 1.5 instead of
    // -0.5 + 1 = 0.5.
    animator->OverrideClip("Idle", rage);
    EXPECT_EQ(animator->Length("Idle"), 2.5f);
    EXPECT_EQ(animator->Length("Nothing"), 0);
    Run(0.2f);
    EXPECT_EQ(animator->State(), "Idle");
    EXPECT_EQ(Part("gun")->LocalPosition().y, 1.5f);
    animator->OverrideClip("Idle", nullptr);
    Run(0.2f);
    EXPECT_EQ(Part("gun")->LocalPosition().y, 0.5f);
}

TEST_F(AnimatorTest, RealTimeNodesAnimateWhilePaused) {
    Use(R"({"clips": {"Open": {"length": 0.5, "loop": false, "gun": {"turn": "spin 90"}}}})");
    Run(0.1f);
    Time::SetScale(0);
    Run(1);
    EXPECT_FALSE(animator->HasEnded());
    // Set on the root, this also reaches the animator on its child. The wave outlasts the clip's
    // 0.5 s: about 1.1 s at 90 degrees a second is more than 90.
    ship->realTime = true;
    Run(1);
    EXPECT_TRUE(animator->HasEnded());
    EXPECT_GT(Part("gun")->LocalRotation(), 90);
}

TEST_F(AnimatorTest, WavesStaySmoothForMonths) {
    Use(R"({"always": {"gun": {"turn": "spin 60"}}, "clips": {"Idle": {}}})");
    constexpr float days = 86400 * 60;   // frames
    // One frame now advances the animation by 100 days, or 8,640,000 s. Floats of that size are a
    // whole second apart, so a time kept in one would stand still at 1/60 s a frame.
    animator->speed = 100 * days;
    Run(Time::frame);
    animator->speed = 1;
    for (int frame = 0; frame < 5; ++frame) {
        const float turn = Part("gun")->LocalRotation();
        Run(Time::frame);
        EXPECT_NEAR(std::remainder(Part("gun")->LocalRotation() - turn, 360), 1, 0.3f);
    }
}

// List entries count from 1, so turn.2 is the second key. In A...x the middle dot is the key "."
// between two separators.
TEST_F(AnimatorTest, ErrorsNameClipAndKey) {
    struct {
        const char* text;
        const char* error;
    } cases[] = {
        {R"({"clip": {}})", "s: clip: is unknown"},
        {R"({"clips": {"A": {"gun": {"turm": 3}}}})", "s: clips.A.gun.turm: is unknown"},
        {R"({"clips": {"A": {"gun": {"turn": "swey 3"}}}})",
         "s: clips.A.gun.turn: \"swey 3\" should be a wave such as \"sway 12 0.8\""},
        {R"({"clips": {"A": {"gun": {"turn": [[0.2, 1], [0.1, 2]]}}}})",
         "s: clips.A.gun.turn.2: should be [time, value, ease], later than the one before"},
        {R"({"clips": {"A": {".": {"x": 3}}}})",
         "s: clips.A...x: can't be moved: the transform of the animator's own node belongs to game code"},
        {R"({"clips": {"A": {"then": "B"}}})", "s: clip A leads to \"B\", which is missing"},
        {R"({"rules": ["A -> B"]})", "s: rules: \"A -> B\" should be \"from > to: conditions\""},
    };
    for (auto [text, error] : cases) {
        int before = ErrorCount();
        StateMachine::Read(Json::Parse(text), "s");
        EXPECT_EQ(ErrorCount(), before + 1) << text;
        EXPECT_EQ(LastError(), error);
    }
}

}   // namespace
