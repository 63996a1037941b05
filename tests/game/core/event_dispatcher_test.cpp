/*
 * Checks the order, values and lifetimes of event callbacks with components that write to one
 * shared string. Post() empties that string, sends an event and returns what the listeners wrote,
 * so "ABA" shows who was called, how often and in which order. Scene::Clear() after each test
 * takes away the nodes it created.
 */
#include "game/core/event_dispatcher.h"

#include <gtest/gtest.h>

#include "platform/scene/scene.h"

namespace {

class Listener : public Component {
public:
    static inline std::string calls;

    void Record() { calls += GetNode()->name; }
    void RecordNumber(int number) { calls += std::to_string(number); }
    void RecordNode(Node* node) { calls += node->name; }
    // Changes the set of listeners from inside a call. other has to be set before the event is
    // posted.
    void RecordAndRemove() {
        Record();
        RemoveListener(*this, EventID::UpdateUI, &Listener::RecordAndRemove);
        other->GetNode()->Destroy();
    }
    Coroutine RecordNextFrame() {
        co_await NextFrame();
        Record();
    }

    Listener* other = nullptr;
    PROPERTIES(Component)
};
COMPONENT(Listener)

struct EventDispatcherTest : testing::Test {
    void SetUp() override { Listener::calls.clear(); }
    void TearDown() override { Scene::Clear(); }
    static Listener& Add(const char* name) { return *Node::Create(name)->Add<Listener>(); }
    static std::string Post(EventID id, const std::any& value = {}) {
        Listener::calls.clear();
        PostEvent(id, value);
        return Listener::calls;
    }
};

TEST_F(EventDispatcherTest, CallsListenersInOrder) {
    Listener &a = Add("A"), &b = Add("B");
    for (Listener* listener : {&a, &b, &a}) RegisterListener(*listener, EventID::UpdateUI, &Listener::Record);
    EXPECT_EQ(Post(EventID::UpdateUI), "ABA");
    RemoveListener(a, EventID::UpdateUI, &Listener::RecordAndRemove);   // never registered
    // Takes off one registration, the later of A's two, as the remaining order shows: "AB", not
    // "BA".
    RemoveListener(a, EventID::UpdateUI, &Listener::Record);
    EXPECT_EQ(Post(EventID::UpdateUI), "AB");
    EXPECT_EQ(Post(EventID::UpdateQuest), "");
}

TEST_F(EventDispatcherTest, CallbackEndsWithItsOwner) {
    auto owner = std::make_unique<Object>();
    EventDispatcher::Instance().RegisterCallback(*owner, EventID::UpdateUI,
                                                 [](const std::any&) { Listener::calls += "C"; });
    EXPECT_EQ(Post(EventID::UpdateUI), "C");
    owner.reset();
    EXPECT_EQ(Post(EventID::UpdateUI), "");
}

TEST_F(EventDispatcherTest, PassesValues) {
    Listener& a = Add("A");
    RegisterListener(a, EventID::UpdateUI, &Listener::RecordNumber);
    EXPECT_EQ(Post(EventID::UpdateUI, 7), "7");
    // A float is cut to 7 and a missing value becomes 0. So does the unsuitable string below,
    // which logs one error but still reaches the listener.
    EXPECT_EQ(Post(EventID::UpdateUI, 7.9f), "7");
    EXPECT_EQ(Post(EventID::UpdateUI), "0");
    const int errors = ErrorCount();
    EXPECT_EQ(Post(EventID::UpdateUI, std::string("7")), "0");
    EXPECT_EQ(ErrorCount(), errors + 1);
    EXPECT_TRUE(LastError().starts_with("event UpdateUI")) << LastError();
    RegisterListener(a, EventID::DIVE_END, &Listener::RecordNode);
    EXPECT_EQ(Post(EventID::DIVE_END, a.GetNode()), "A");
    RegisterListener(a, EventID::WaveEnd, &Listener::RecordNextFrame);
    // The coroutine is still waiting at its first await, so nothing is written yet. After the two
    // frames calls is read directly, since Post() would empty it.
    EXPECT_EQ(Post(EventID::WaveEnd), "");
    Scene::AdvanceFrame();
    Scene::AdvanceFrame();
    EXPECT_EQ(Listener::calls, "A");
}

TEST_F(EventDispatcherTest, RemoveListenersDuringPost) {
    Listener &a = Add("A"), &b = Add("B"), &c = Add("C");
    a.other = &b;
    RegisterListener(a, EventID::UpdateUI, &Listener::RecordAndRemove);
    RegisterListener(b, EventID::UpdateUI, &Listener::Record);
    RegisterListener(c, EventID::UpdateUI, &Listener::Record);
    EXPECT_EQ(Post(EventID::UpdateUI), "AC");   // B was destroyed by A
    Scene::AdvanceFrame();
    // A took itself off during the first event, so C alone is left.
    EXPECT_EQ(Post(EventID::UpdateUI), "C");
}

TEST_F(EventDispatcherTest, OneInstancePerScene) {
    Listener& a = Add("A");
    RemoveListener(a, EventID::UpdateUI, &Listener::Record);
    // Removing a listener must not create the dispatcher as a side effect.
    EXPECT_FALSE(EventDispatcher::HasInstance());
    PostEvent(EventID::UpdateUI);
    EventDispatcher* bus = &EventDispatcher::Instance();
    EXPECT_EQ(bus->GetNode()->name, "Singleton - EventDispatcher");
    Node* second = Node::Create("Second");
    second->Add<EventDispatcher>();
    // The newcomer has its own node destroyed, and the first dispatcher stays in place.
    EXPECT_TRUE(second->IsPendingDestroy());
    EXPECT_EQ(&EventDispatcher::Instance(), bus);
}

}   // namespace
