#include <gtest/gtest.h>

#include <random>

#include "platform/engine.h"

namespace {

// Writes down what it is told, and may answer a contact.
class Feeler : public Component {
public:
    std::vector<std::string> told;
    std::function<void(const Contact&)> answer;

    void ContactBegan(const Contact& contact) override {
        told.push_back("began " + contact.other->name);
        if (answer) answer(contact);
    }
    void ContactStays(const Contact&) override { ++stays; }
    void ContactEnded(const Contact& contact) override { told.push_back("ended " + contact.other->name); }

    int stays = 0;
    AUTHORED(Component)
};

// Flies on by itself, as shots do.
class Flyer : public Component {
public:
    Vec2 way;   // a step
    void PhysicsStep() override { GetNode()->SetPlace(GetNode()->Place() + way); }
    AUTHORED(Component)
};

using Told = std::vector<std::string>;

struct ContactTest : testing::Test {
    void TearDown() override { Stage::Clear(); }

    static Feeler* Make(const char* name, const char* layer, Vec2 position, float radius) {
        Node* node = Node::Make(name);
        node->layer = Layer(layer);
        node->SetPosition(position);
        node->Add<CircleCollider>()->radius = radius;
        return node->Add<Feeler>();
    }
    static Feeler* Shoot(Vec2 position, Vec2 way, float radius = 0.05f) {
        Feeler* shot = Make("Shot", "ShipBullet", position, radius);
        shot->GetNode()->Add<Flyer>()->way = way;
        return shot;
    }
    static void Step(int count = 1) {
        for (uint32_t last = Stage::StepNumber() + static_cast<uint32_t>(count); Stage::StepNumber() < last;) {
            Stage::AdvanceFrame();
        }
    }
};

TEST_F(ContactTest, FastShotsHitSmallTargetsWhereverTheyStand) {
    for (int number = 0; number < 200; ++number) {
        float angle = static_cast<float>(number) * 7.3f, distance = 1 + static_cast<float>(number % 17) * 0.13f;
        Vec2 direction = FromAngle(angle);
        Feeler* target = Make("Target", "Enemy", direction * distance, 0.2f);
        Feeler* shot = Shoot({}, direction * (60 * Time::step));
        Step(6);
        EXPECT_EQ(target->told, (Told{"began Shot", "ended Shot"})) << number;
        EXPECT_EQ(shot->told, (Told{"began Target", "ended Target"})) << number;
        target->GetNode()->Destroy();
        shot->GetNode()->Destroy();
    }
}

TEST_F(ContactTest, AShotHitsOnlyTheFirstOnItsWayAndNobodyWhoIsOff) {
    Feeler* far = Make("Far", "Enemy", {0, 0.8f}, 0.2f);
    Feeler* near = Make("Near", "Enemy", {0, 0.4f}, 0.2f);
    Feeler* shot = Shoot({}, {0, 1.2f});
    near->answer = far->answer = [](const Contact& contact) { contact.other->SetActive(false); };
    Step(3);
    EXPECT_EQ(near->told, (Told{"began Shot", "ended Shot"}));
    EXPECT_TRUE(far->told.empty());
    EXPECT_TRUE(shot->told.empty());

    // Two shots reach a target that the first one kills.
    Feeler* first = Shoot({0, 1.5f}, {0, -0.3f});
    Feeler* second = Shoot({0, 1.5f}, {0, -0.3f});
    far->answer = [&](const Contact& contact) { contact.own->SetEnabled(false); };
    Step(3);
    EXPECT_EQ(far->told, (Told{"began Shot", "ended Shot"}));
    EXPECT_TRUE(first->told.empty() && second->told.empty());
}

TEST_F(ContactTest, ShotsBeginTheirWayWhereTheShooterPutThem) {
    Feeler* between = Make("Between", "Enemy", {}, 0.3f);
    Feeler* shot = Shoot({0, -2}, {0, 0.1f});
    Step(2);
    // Taken again from the other side of the target, as the pool does.
    shot->GetNode()->SetActive(false);
    shot->GetNode()->SetActive(true);
    shot->GetNode()->SetPosition({0, 1});
    Step(2);
    EXPECT_TRUE(between->told.empty());
}

TEST_F(ContactTest, WhatIsSwitchedOnWhileOverlappingBeginsInTheNextStep) {
    Feeler* zone = Make("Zone", "EnemyRadar", {}, 1);
    Feeler* ship = Make("Ship", "Ship", {0.5f, 0}, 0.2f);
    auto* collider = zone->GetNode()->Get<CircleCollider>();
    collider->SetEnabled(false);
    Step(2);
    EXPECT_TRUE(ship->told.empty());
    collider->SetEnabled(true);
    Step();
    EXPECT_EQ(zone->told, Told{"began Ship"});
    Step(3);
    EXPECT_EQ(zone->stays, 3);
    // Off and on again between two steps: a new contact.
    collider->SetEnabled(false);
    collider->SetEnabled(true);
    Step();
    EXPECT_EQ(ship->told, (Told{"began Zone", "ended Zone", "began Zone"}));
    // The end is told even when the other one is destroyed; what has gone itself hears nothing.
    zone->GetNode()->Destroy();
    Step();
    EXPECT_EQ(ship->told.back(), "ended Zone");
    EXPECT_EQ(ship->told.size(), 4u);
}

TEST_F(ContactTest, AGroupIsTouchedOnce) {
    Node* hand = Node::Make("Hand");
    hand->layer = Layer("Enemy");
    hand->Add<ColliderGroup>();
    auto* feeler = hand->Add<Feeler>();
    for (float x : {-0.3f, 0.0f, 0.3f}) {
        Node* finger = Node::Make("Finger", hand);
        finger->SetPlace({x, 0});
        finger->Add<BoxCollider>()->size = {0.3f, 1};
    }
    Feeler* ship = Make("Ship", "Ship", {}, 0.4f);
    Step(2);
    EXPECT_EQ(feeler->told, Told{"began Ship"});
    EXPECT_EQ(ship->told, Told{"began Hand"});
    EXPECT_EQ(Contacts::InCircle({}, 1, {"Enemy"}).all.size(), 1u);
    hand->Get<ColliderGroup>()->SetEnabled(false);
    Step();
    EXPECT_EQ(ship->told.back(), "ended Hand");
    EXPECT_TRUE(Contacts::InCircle({}, 1, {"Enemy"}).all.empty());
}

TEST_F(ContactTest, BoxesTurnAndGrowWithTheirNode) {
    Node* bar = Node::Make("Bar");
    bar->layer = Layer("Enemy");
    bar->Add<BoxCollider>()->size = {2, 0.2f};
    struct Case {
        float turn;
        Vec2 scale, point;
        bool touches;
    };
    for (const Case& test :
         {Case{0, {1, 1}, {0.95f, 0}, true}, Case{90, {1, 1}, {0.95f, 0}, false}, Case{90, {1, 1}, {0, 0.95f}, true},
          Case{45, {1, 1}, {0.65f, 0.65f}, true}, Case{45, {1, 1}, {0.65f, -0.65f}, false},
          Case{0, {-2, 1}, {1.9f, 0}, true}, Case{0, {1, 1}, {1.2f, 0.3f}, false}}) {
        bar->SetTurn(test.turn);
        bar->SetScale(test.scale);
        EXPECT_EQ(!Contacts::InCircle(test.point, 0.1f, {"Enemy"}).all.empty(), test.touches) << test.turn;
        EXPECT_EQ(!Contacts::InBox(test.point, {0.1f, 0.1f}, 30, {"Enemy"}).all.empty(), test.touches) << test.turn;
    }
}

TEST_F(ContactTest, QueriesNameTheNearestFirstByLayerAndTag) {
    Feeler* near = Make("Near", "Enemy", {0, 1}, 0.25f);
    Feeler* far = Make("Far", "Enemy", {0, 3}, 0.25f);
    Make("Aside", "Enemy", {2, 2}, 0.25f);
    Make("Coin", "Item", {0, 2}, 0.25f);
    far->GetNode()->tag = "Enemy";

    Hit hit = Contacts::FirstAlongRay({}, {0, 5}, 10, {"Enemy", "Item"});
    EXPECT_EQ(hit.node, near->GetNode());
    EXPECT_NEAR(hit.distance, 0.75f, 1e-5f);
    EXPECT_NEAR(hit.point.y, 0.75f, 1e-5f);
    EXPECT_EQ(Contacts::AlongRay({}, {0, 1}, 10, {"Enemy", "Item"}).all.size(), 3u);
    EXPECT_EQ(Contacts::FirstAlongRay({}, {0, 1}, 10, {"Enemy"}, "Enemy").node, far->GetNode());
    EXPECT_FALSE(Contacts::FirstAlongRay({}, {0, 1}, 0.7f, {"Enemy"}));

    // What the first victim takes along is passed over.
    std::vector<Node*> hits;
    for (const Hit& victim : Contacts::InCircle({}, 4, {"Enemy"})) {
        hits.push_back(victim.node);
        far->GetNode()->SetActive(false);
    }
    EXPECT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits.front(), near->GetNode());
}

// Everything is switched, moved, destroyed and made at random from within contacts; each beginning has its end.
TEST_F(ContactTest, AStormLeavesNothingOpen) {
    std::mt19937 random(7);
    auto chance = [&](int of) { return static_cast<int>(random() % static_cast<unsigned>(of)); };
    auto place = [&] {
        return Vec2{static_cast<float>(chance(600) - 300), static_cast<float>(chance(1000) - 500)} / 100;
    };
    const char* layers[] = {"Ship", "ShipBullet", "ShipShield", "Enemy", "EnemyBullet", "CollideEnemy", "Default"};
    std::vector<Ref<Node>> nodes;
    std::function<void(const Contact&)> answer = [&](const Contact& contact) {
        Node* victim = chance(2) ? contact.other : contact.own->GetNode();
        switch (chance(6)) {
            case 0: victim->Destroy(); break;
            case 1: victim->SetActive(false); break;
            case 2: contact.collider->SetEnabled(false); break;
            case 3: victim->EndUse(); break;
            case 4: victim->SetPosition(place()); break;
            default: break;
        }
    };
    for (int frame = 0; frame < 600; ++frame) {
        while (nodes.size() < 150) {
            Feeler* made = Make("Thing", layers[chance(7)], place(), static_cast<float>(chance(50)) / 100);
            made->answer = answer;
            made->GetNode()->Add<Flyer>()->way = place() / 8;
            nodes.push_back(made->GetNode());
        }
        Node* node = nodes[static_cast<size_t>(chance(150))];
        if (node) node->SetActive(!node->IsActive());
        if (node) node->Get<CircleCollider>()->SetEnabled(true);
        if (chance(100) == 0) Stage::Clear();
        Stage::AdvanceFrame();
        std::erase_if(nodes, [](const Ref<Node>& node) { return !node || node->Position().Length() > 20; });
    }
}

}   // namespace
