#include "game/core/event_dispatcher.h"

#include <gtest/gtest.h>

#include "platform/scene/stage.h"

namespace {

class Listener : public Component {
public:
    static inline std::string heard;

    void Hear() { heard += GetNode()->name; }
    void HearNumber(int number) { heard += std::to_string(number); }
    void HearNode(Node* node) { heard += node->name; }
    void HearAndLeave() {
        Hear();
        RemoveListener(*this, EventID::UpdateUI, &Listener::HearAndLeave);
        other->GetNode()->Destroy();
    }
    Routine HearLate() {
        co_await NextFrame();
        Hear();
    }

    Listener* other = nullptr;
    AUTHORED(Component)
};
COMPONENT(Listener)

struct EventDispatcherTest : testing::Test {
    void SetUp() override { Listener::heard.clear(); }
    void TearDown() override { Stage::Clear(); }
    static Listener& Add(const char* name) { return *Node::Make(name)->Add<Listener>(); }
    static std::string Post(EventID id, const std::any& value = {}) {
        Listener::heard.clear();
        PostEvent(id, value);
        return Listener::heard;
    }
};

TEST_F(EventDispatcherTest, CallsListenersInOrder) {
    Listener &a = Add("A"), &b = Add("B");
    for (Listener* listener : {&a, &b, &a}) RegisterListener(*listener, EventID::UpdateUI, &Listener::Hear);
    EXPECT_EQ(Post(EventID::UpdateUI), "ABA");
    RemoveListener(a, EventID::UpdateUI, &Listener::HearAndLeave);   // never registered
    RemoveListener(a, EventID::UpdateUI, &Listener::Hear);
    EXPECT_EQ(Post(EventID::UpdateUI), "AB");
    EXPECT_EQ(Post(EventID::UpdateQuest), "");
}

TEST_F(EventDispatcherTest, PassesValues) {
    Listener& a = Add("A");
    RegisterListener(a, EventID::UpdateUI, &Listener::HearNumber);
    EXPECT_EQ(Post(EventID::UpdateUI, 7), "7");
    EXPECT_EQ(Post(EventID::UpdateUI, 7.9f), "7");
    EXPECT_EQ(Post(EventID::UpdateUI), "0");
    RegisterListener(a, EventID::DIVE_END, &Listener::HearNode);
    EXPECT_EQ(Post(EventID::DIVE_END, a.GetNode()), "A");
    RegisterListener(a, EventID::WaveEnd, &Listener::HearLate);
    EXPECT_EQ(Post(EventID::WaveEnd), "");
    Stage::AdvanceFrame();
    Stage::AdvanceFrame();
    EXPECT_EQ(Listener::heard, "A");
}

TEST_F(EventDispatcherTest, ListenersComeAndGoWhileItPosts) {
    Listener &a = Add("A"), &b = Add("B"), &c = Add("C");
    a.other = &b;
    RegisterListener(a, EventID::UpdateUI, &Listener::HearAndLeave);
    RegisterListener(b, EventID::UpdateUI, &Listener::Hear);
    RegisterListener(c, EventID::UpdateUI, &Listener::Hear);
    EXPECT_EQ(Post(EventID::UpdateUI), "AC");   // B was destroyed by A
    Stage::AdvanceFrame();
    EXPECT_EQ(Post(EventID::UpdateUI), "C");
}

TEST_F(EventDispatcherTest, StandsOnceInAScene) {
    Listener& a = Add("A");
    RemoveListener(a, EventID::UpdateUI, &Listener::Hear);
    EXPECT_FALSE(EventDispatcher::HasInstance());
    PostEvent(EventID::UpdateUI);
    EventDispatcher* bus = &EventDispatcher::Instance();
    EXPECT_EQ(bus->GetNode()->name, "Singleton - EventDispatcher");
    Node* second = Node::Make("Second");
    second->Add<EventDispatcher>();
    EXPECT_TRUE(second->IsDoomed());
    EXPECT_EQ(&EventDispatcher::Instance(), bus);
}

}   // namespace
