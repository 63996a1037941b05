// Objects that are destroyed, pooled or stopped at awkward moments. Several of these cases guard against a use after
// free, which only the sanitizer build reports reliably.

#include <gtest/gtest.h>

#include "platform/engine.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/layout.h"
#include "platform/ui/popup_transition.h"
#include "platform/ui/toggle.h"

namespace {

class Probe : public Component {
public:
    // Static, so that a case can still read them after the probes are gone.
    static inline int destroyCount = 0, resumeCount = 0;
    // Empty lambdas and not empty std::function objects, since calling the latter throws.
    std::function<void()> onCreate = [] {}, onDisable = [] {};

    void OnCreate() override { onCreate(); }
    void OnDisable() override { onDisable(); }
    void OnDestroy() override { ++destroyCount; }

    // Takes the function by value, which keeps it in the coroutine frame while suspended; a
    // reference could dangle by the next frame.
    Coroutine CallNextFrame(std::function<void()> function) {
        co_await NextFrame();
        function();
    }
    Coroutine Await(Coroutine other) {
        co_await other;
        ++resumeCount;
    }
    PROPERTIES(Component)
};

void RunFrames(int frames) {
    for (int frame = 0; frame < frames; ++frame) Scene::AdvanceFrame();
}

// Runs a tween whose own callback ends it through `end`. The lambda holds the only shared pointer
// to `calls`, so `captured` tells whether the callback's captures still exist.
void EndTweenFromInside(Node* node, std::function<void(Tween)> end) {
    Tween tween;
    auto calls = std::make_shared<int>();
    std::weak_ptr<int> captured = calls;
    tween = TweenValue(node, 0, 1, 1, [&, calls = std::move(calls)](float value) {
        // Skips the start value: a call made from within TweenValue would find `tween` not yet
        // assigned.
        if (value == 0) return;
        end(tween);
        // The callback is still running, so its captures must outlive the end of the tween.
        EXPECT_FALSE(captured.expired());
        // Leaves room for one nested call, as when ending the tween delivers a last value.
        EXPECT_LE(++*calls, 2);
    });
    // The tween lasts one second, or 60 frames, so after 5 only `end` can have stopped it.
    RunFrames(5);
    EXPECT_FALSE(tween.IsRunning());
    EXPECT_TRUE(captured.expired());
}

// Moves `node` to x = 1 and then to x = 2, in 60 frames each. Returns after the first 30.
Tween StartSequence(Node* owner, Node* node) {
    // Gives a function that creates the tween, so that the second move can be created once the
    // first is over. The inner lambda copies `x` and `node` because it is called after the outer
    // one has returned.
    auto moveTo = [node](float x) { return [=] { return TweenLocalX(node, x, 1, {.ease = Ease::Linear}); }; };
    Tween sequence = Sequence(owner, {moveTo(1), moveTo(2)});
    RunFrames(30);
    return sequence;
}

// The name becomes part of the test name, so it must be unique and made of letters and digits. The
// lambdas capture nothing, which lets them convert to a plain function pointer.
struct Case {
    const char* name;
    void (*run)(Node* node);
};

const Case cases[] = {
    {"TweenDestroysItsNode", [](Node* node) { EndTweenFromInside(node, [=](Tween) { node->Destroy(); }); }},
    {"TweenPoolsItsNode", [](Node* node) { EndTweenFromInside(node, [=](Tween) { node->ResetForPool(); }); }},
    {"TweenStopsItself", [](Node* node) { EndTweenFromInside(node, [](Tween tween) { tween.Stop(); }); }},
    {"TweenFinishesItself", [](Node* node) { EndTweenFromInside(node, [](Tween tween) { tween.Finish(); }); }},
    {"OnDisableDestroysSibling",
     [](Node* node) {
         Probe* first = node->Add<Probe>();
         // The sibling is destroyed while its node is being torn down; a count of 2 shows that it
         // was neither skipped nor destroyed twice.
         first->onDisable = [sibling = node->Add<Probe>()] { sibling->Destroy(); };
         node->Destroy();
         RunFrames(1);
         EXPECT_EQ(Probe::destroyCount, 2);
     }},
    {"OnDisableDestroysLateChild",
     [](Node* node) {
         node->Destroy();
         // The child joins a parent that is already marked for destruction and must go with it.
         Node* child = Node::Create("Child", node);
         child->Add<Probe>()->onDisable = [child] { child->Destroy(); };
         RunFrames(1);
         EXPECT_EQ(Probe::destroyCount, 1);
         EXPECT_EQ(Scene::NodeCount(), 0u);
     }},
    {"OnDisableReactivatesDestroyedNode",
     [](Node* node) {
         node->Add<Probe>()->onDisable = [node] {
             node->SetActive(true);
             EXPECT_FALSE(node->IsActiveInHierarchy());
         };
         node->Destroy();
         RunFrames(1);
     }},
    {"TweenedSpriteIsDestroyed",
     [](Node* node) {
         auto* sprite = node->Add<Sprite>();
         // The fade depends on the sprite and ends with it, while the move depends on the node and
         // goes on.
         Tween fade = TweenAlpha(sprite, 0, 1), move = TweenLocalX(node, 1, 1);
         sprite->Destroy();
         // Started between Destroy and the next frame; it must not outlive the sprite either.
         Tween late = TweenSize(sprite, {1, 1}, 1);
         RunFrames(2);
         EXPECT_FALSE(fade.IsRunning() || late.IsRunning());
         EXPECT_TRUE(move.IsRunning());
     }},
    {"LaidOutTextIsReplaced",
     [](Node* node) {
         auto* text = node->Add<Text>();
         text->text = "Hello";
         auto* layout = node->Add<Layout>();
         // Measures while the text is alive, so that a pointer kept by the layout would be stale
         // later.
         EXPECT_GT(layout->Size().y, 0);
         text->Destroy();
         RunFrames(1);
         // The new component may land in the memory that the text gave up, where a stale pointer
         // would reach an object of another type.
         node->Add<Probe>();
         layout->UpdateLayout();
         EXPECT_EQ(layout->Size(), Vec2{});
     }},
    {"WaiterIsDestroyedAsItsWaitEnds",
     [](Node* node) {
         Probe* host = node->Add<Probe>();
         Probe* waiter = Node::Create("Waiter")->Add<Probe>();
         CoroutineHandle earlier = host->StartCoroutine(host->CallNextFrame([=] { waiter->GetNode()->Destroy(); }));
         // The host runs this coroutine, but its body uses `waiter`. The awaited coroutine
         // destroys that node and then ends, so resuming would increment the count from a dead
         // probe.
         CoroutineHandle waiting = host->StartCoroutine(waiter->Await(earlier));
         RunFrames(2);
         EXPECT_EQ(Probe::resumeCount, 0);
         EXPECT_FALSE(waiting.IsRunning());
     }},
    {"CoroutineStartsOnChildInOnCreate",
     [](Node* node) {
         // The branch is built inactive, so that OnCreate runs within SetActive(true) below, when
         // activation may not have reached the grandchild yet.
         node->SetActive(false);
         Probe* child = Node::Create("Grandchild", Node::Create("Child", node))->Add<Probe>();
         bool ran = false;
         node->Add<Probe>()->onCreate = [&] { child->StartCoroutine(child->CallNextFrame([&] { ran = true; })); };
         node->SetActive(true);
         RunFrames(1);
         EXPECT_TRUE(ran);
     }},
    {"SequenceIsStopped",
     [](Node* node) {
         // Halfway through the first move x is 0.5; it must stay there, and the second move must
         // not start.
         StartSequence(node, node).Stop();
         RunFrames(60);
         EXPECT_FLOAT_EQ(node->LocalPosition().x, 0.5f);
     }},
    {"SequenceLosesItsOwner",
     [](Node* node) {
         // The owner is not the node being moved, so the sequence has to end although its target
         // lives on.
         Node* owner = Node::Create("Owner");
         StartSequence(owner, node);
         owner->Destroy();
         RunFrames(60);
         EXPECT_FLOAT_EQ(node->LocalPosition().x, 0.5f);
     }},
    {"SequenceIsPausedThenFinished",
     [](Node* node) {
         Tween sequence = StartSequence(node, node);
         sequence.Pause();
         RunFrames(60);
         EXPECT_FLOAT_EQ(node->LocalPosition().x, 0.5f);
         sequence.Resume();
         // The first move needs 30 more frames to reach 1, and the other 30 take the second move
         // halfway, to 1.5.
         RunFrames(60);
         EXPECT_FLOAT_EQ(node->LocalPosition().x, 1.5f);
         sequence.Finish();
         EXPECT_FLOAT_EQ(node->LocalPosition().x, 2);
         EXPECT_FALSE(sequence.IsRunning());
     }},
    {"PopupReopensWhileClosing",
     [](Node* node) {
         node->Add<PopupTransition>()->Close();
         RunFrames(2);
         // Interrupts the closing; what is left of it must not hide the popup after it has been
         // shown again.
         node->SetActive(false);
         node->SetActive(true);
         RunFrames(30);
         EXPECT_TRUE(node->IsActive());
         EXPECT_EQ(node->Get<FadingGroup>()->alpha, 1);
     }},
    {"ToggleIsResetWhileSliding",
     [](Node* node) {
         const char* json = R"({"Toggle": {"knob": "Knob", "travel": [10, 0]}, "children": [{"name": "Knob"}]})";
         Node* toggle = Prefab::Read(Json::Parse(json), "Toggle")->Instantiate(node);
         toggle->Get<Toggle>()->Set(true);
         node->SetActive(false);
         // The slide towards x = 10 was cut short, and the node stays inactive, so the knob has to
         // return to 0 without being shown.
         toggle->Get<Toggle>()->Set(false);
         RunFrames(30);
         EXPECT_EQ(toggle->Child("Knob")->LocalPosition().x, 0);
     }},
    {"NullNodeIsShaken", [](Node*) { EXPECT_FALSE(Shake(nullptr, 1, 1).IsRunning()); }},
};

// The counters and the scene are shared by the whole process, so each case starts from zero and
// leaves no nodes behind.
struct LifetimeTest : testing::TestWithParam<Case> {
    void SetUp() override { Probe::destroyCount = Probe::resumeCount = 0; }
    void TearDown() override { Scene::Clear(); }
};

TEST_P(LifetimeTest, IsSafe) { GetParam().run(Node::Create("Node")); }

// The empty first argument leaves out the prefix, giving names such as
// LifetimeTest.IsSafe/TweenStopsItself.
INSTANTIATE_TEST_SUITE_P(, LifetimeTest, testing::ValuesIn(cases), [](const auto& info) { return info.param.name; });

}   // namespace
