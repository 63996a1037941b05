/*
 * Puts circles and boxes into a scene, advances it by physics steps and compares the contacts that
 * each side was told about. Create gives a node its layer, collider and recorder, Shoot adds
 * steady motion, and Step advances until enough physics steps have run. Callbacks may disable or
 * destroy either side in the middle of a step, and several tests check who still hears about a
 * contact then. Others ask the collision queries directly. The nodes belong to the scene, which
 * teardown clears.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/engine.h"

namespace {

// Records contacts and optionally reacts to them.
class ContactRecorder : public Component {
public:
    // Entries name the other node, so the names given to Create are what the tests compare.
    std::vector<std::string> events;
    std::function<void(const Contact&)> onBegin;

    // Recorded before the reaction runs, so the entry is there even if the reaction disables or
    // destroys this node.
    void OnContactBegin(const Contact& contact) override {
        events.push_back("began " + contact.other->name);
        if (onBegin) onBegin(contact);
    }
    void OnContactStay(const Contact&) override { ++stays; }
    void OnContactEnd(const Contact& contact) override { events.push_back("ended " + contact.other->name); }

    int stays = 0;
    PROPERTIES(Component)
};

// Moves in a straight line, like a bullet.
class Mover : public Component {
public:
    Vec2 velocity;   // per physics step
    // Places the node directly at its next position, so whatever lies between the two can only be
    // found by a sweep.
    void FixedUpdate() override { GetNode()->SetLocalPosition(GetNode()->LocalPosition() + velocity); }
    PROPERTIES(Component)
};

using Events = std::vector<std::string>;

struct CollisionTest : testing::Test {
    void TearDown() override { Scene::Clear(); }

    static ContactRecorder* Create(const char* name, const char* layer, Vec2 position, float radius) {
        Node* node = Node::Create(name);
        node->layer = Layer(layer);
        node->SetWorldPosition(position);
        node->Add<CircleCollider>()->radius = radius;
        return node->Add<ContactRecorder>();
    }
    static ContactRecorder* Shoot(Vec2 position, Vec2 velocity, float radius = 0.05f) {
        ContactRecorder* shot = Create("Shot", "ShipBullet", position, radius);
        shot->GetNode()->Add<Mover>()->velocity = velocity;
        return shot;
    }
    // Some frames contain no physics step, so this counts steps and not frames.
    static void Step(int count = 1) {
        for (uint32_t last = Scene::StepNumber() + static_cast<uint32_t>(count); Scene::StepNumber() < last;) {
            Scene::AdvanceFrame();
        }
    }
};

TEST_F(CollisionTest, FastShotsDoNotTunnel) {
    for (int number = 0; number < 200; ++number) {
        // The directions are 7.3 degrees apart and the distances run from 1 to 1 + 16 * 0.13 =
        // 3.08, so that targets lie at many different points of a step's path.
        float angle = static_cast<float>(number) * 7.3f, distance = 1 + static_cast<float>(number % 17) * 0.13f;
        Vec2 direction = FromAngle(angle);
        ContactRecorder* target = Create("Target", "Enemy", direction * distance, 0.2f);
        // At 50 steps a second this is 1.2 units a step, three times the width of a target. Six
        // steps cover 7.2 units, enough to leave even the farthest target behind, so each contact
        // must also end.
        ContactRecorder* shot = Shoot({}, direction * (60 * Time::step));
        Step(6);
        EXPECT_EQ(target->events, (Events{"began Shot", "ended Shot"})) << number;
        EXPECT_EQ(shot->events, (Events{"began Target", "ended Target"})) << number;
        target->GetNode()->Destroy();
        shot->GetNode()->Destroy();
    }
}

TEST_F(CollisionTest, ShotHitsFirstEnabledTargetOnly) {
    ContactRecorder* far = Create("Far", "Enemy", {0, 0.8f}, 0.2f);
    ContactRecorder* near = Create("Near", "Enemy", {0, 0.4f}, 0.2f);
    ContactRecorder* shot = Shoot({}, {0, 1.2f});
    // The first step sweeps over both targets. Far was created first, so an order by creation
    // instead of distance would fail. Near hears of the contact first and switches the shot off,
    // so neither the shot nor Far is told.
    near->onBegin = far->onBegin = [](const Contact& contact) { contact.other->SetActive(false); };
    Step(3);
    EXPECT_EQ(near->events, (Events{"began Shot", "ended Shot"}));
    EXPECT_TRUE(far->events.empty());
    EXPECT_TRUE(shot->events.empty());

    // Two shots reach a target that the first one kills.
    ContactRecorder* first = Shoot({0, 1.5f}, {0, -0.3f});
    ContactRecorder* second = Shoot({0, 1.5f}, {0, -0.3f});
    // Here the target disables its own collider on the first contact, so the second shot must not
    // begin another, and the first isn't told of its own.
    far->onBegin = [&](const Contact& contact) { contact.own->SetEnabled(false); };
    Step(3);
    EXPECT_EQ(far->events, (Events{"began Shot", "ended Shot"}));
    EXPECT_TRUE(first->events.empty() && second->events.empty());
}

TEST_F(CollisionTest, SweepStartsAtSpawnPosition) {
    ContactRecorder* between = Create("Between", "Enemy", {}, 0.3f);
    ContactRecorder* shot = Shoot({0, -2}, {0, 0.1f});
    Step(2);
    // Respawn it on the other side of the target, as the pool would.
    shot->GetNode()->SetActive(false);
    shot->GetNode()->SetActive(true);
    // The shot was last at y = -1.8. A sweep from there to y = 1 would pass through the target at
    // the origin.
    shot->GetNode()->SetWorldPosition({0, 1});
    Step(2);
    EXPECT_TRUE(between->events.empty());
}

TEST_F(CollisionTest, EnablingWhileOverlappingBeginsContact) {
    ContactRecorder* zone = Create("Zone", "EnemyRadar", {}, 1);
    ContactRecorder* ship = Create("Ship", "Ship", {0.5f, 0}, 0.2f);
    auto* collider = zone->GetNode()->Get<CircleCollider>();
    collider->SetEnabled(false);
    Step(2);
    EXPECT_TRUE(ship->events.empty());
    collider->SetEnabled(true);
    Step();
    EXPECT_EQ(zone->events, Events{"began Ship"});
    Step(3);
    // The step that begins a contact doesn't count as a stay, so the three steps after it give 3.
    EXPECT_EQ(zone->stays, 3);
    // Disabling and re-enabling between two steps starts a new contact.
    collider->SetEnabled(false);
    collider->SetEnabled(true);
    Step();
    EXPECT_EQ(ship->events, (Events{"began Zone", "ended Zone", "began Zone"}));
    // The survivor gets OnContactEnd when the other node is destroyed; the destroyed node gets nothing.
    zone->GetNode()->Destroy();
    Step();
    EXPECT_EQ(ship->events.back(), "ended Zone");
    EXPECT_EQ(ship->events.size(), 4u);
}

TEST_F(CollisionTest, GroupReportsOneContact) {
    Node* hand = Node::Create("Hand");
    hand->layer = Layer("Enemy");
    hand->Add<ColliderGroup>();
    auto* recorder = hand->Add<ContactRecorder>();
    // The three boxes form a row 0.9 wide, and the ship's circle of radius 0.4 touches all of
    // them. The group must merge these into one contact that names the hand, not a finger.
    for (float x : {-0.3f, 0.0f, 0.3f}) {
        Node* finger = Node::Create("Finger", hand);
        finger->SetLocalPosition({x, 0});
        finger->Add<BoxCollider>()->size = {0.3f, 1};
    }
    ContactRecorder* ship = Create("Ship", "Ship", {}, 0.4f);
    Step(2);
    EXPECT_EQ(recorder->events, Events{"began Ship"});
    EXPECT_EQ(ship->events, Events{"began Hand"});
    EXPECT_EQ(Contacts::OverlapCircle({}, 1, {"Enemy"}).all.size(), 1u);
    // The fingers' own colliders stay enabled. Switching off the group alone must end the contact
    // and hide them from queries.
    hand->Get<ColliderGroup>()->SetEnabled(false);
    Step();
    EXPECT_EQ(ship->events.back(), "ended Hand");
    EXPECT_TRUE(Contacts::OverlapCircle({}, 1, {"Enemy"}).all.empty());
}

TEST_F(CollisionTest, BoxFollowsRotationAndScale) {
    Node* bar = Node::Create("Bar");
    bar->layer = Layer("Enemy");
    bar->Add<BoxCollider>()->size = {2, 0.2f};
    struct Case {
        float rotation;
        Vec2 scale, point;
        bool overlaps;
    };
    // The bar reaches 1 unit to each side of its centre. At 45 degrees, (0.65, 0.65) lies on it,
    // 0.92 from the centre, while (0.65, -0.65) lies across it. A scale of -2 mirrors and
    // stretches it to 2 units, so 1.9 is still inside.
    for (const Case& test :
         {Case{0, {1, 1}, {0.95f, 0}, true}, Case{90, {1, 1}, {0.95f, 0}, false}, Case{90, {1, 1}, {0, 0.95f}, true},
          Case{45, {1, 1}, {0.65f, 0.65f}, true}, Case{45, {1, 1}, {0.65f, -0.65f}, false},
          Case{0, {-2, 1}, {1.9f, 0}, true}, Case{0, {1, 1}, {1.2f, 0.3f}, false}}) {
        bar->SetLocalRotation(test.rotation);
        bar->SetLocalScale(test.scale);
        EXPECT_EQ(!Contacts::OverlapCircle(test.point, 0.1f, {"Enemy"}).all.empty(), test.overlaps) << test.rotation;
        EXPECT_EQ(!Contacts::OverlapBox(test.point, {0.1f, 0.1f}, 30, {"Enemy"}).all.empty(), test.overlaps)
            << test.rotation;
    }
}

TEST_F(CollisionTest, QueriesSortAndFilter) {
    ContactRecorder* near = Create("Near", "Enemy", {0, 1}, 0.25f);
    ContactRecorder* far = Create("Far", "Enemy", {0, 3}, 0.25f);
    Create("Aside", "Enemy", {2, 2}, 0.25f);
    Create("Coin", "Item", {0, 2}, 0.25f);
    far->GetNode()->tag = "Enemy";

    // The direction has a length of 5, but distances are still in units: the circle at y = 1 with
    // radius 0.25 is hit at 0.75.
    Hit hit = Contacts::Raycast({}, {0, 5}, 10, {"Enemy", "Item"});
    EXPECT_EQ(hit.node, near->GetNode());
    EXPECT_NEAR(hit.distance, 0.75f, 1e-5f);
    EXPECT_NEAR(hit.point.y, 0.75f, 1e-5f);
    EXPECT_EQ(Contacts::RaycastAll({}, {0, 1}, 10, {"Enemy", "Item"}).all.size(), 3u);
    // The last argument filters by tag. Near has none, so the ray goes on to Far.
    EXPECT_EQ(Contacts::Raycast({}, {0, 1}, 10, {"Enemy"}, "Enemy").node, far->GetNode());
    EXPECT_FALSE(Contacts::Raycast({}, {0, 1}, 0.7f, {"Enemy"}));

    // A hit that is deactivated during iteration is skipped.
    std::vector<Node*> hits;
    // Hits come nearest first: Near at 1, Aside at 2.83, Far at 3. Far is switched off while Near
    // is visited, which leaves two.
    for (const Hit& victim : Contacts::OverlapCircle({}, 4, {"Enemy"})) {
        hits.push_back(victim.node);
        far->GetNode()->SetActive(false);
    }
    EXPECT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits.front(), near->GetNode());
}

// Randomly toggles, moves and destroys nodes from inside contact callbacks.
TEST_F(CollisionTest, Stress) {
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(7);
    auto roll = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    auto randomPosition = [&] {
        return Vec2{static_cast<float>(roll(600) - 300), static_cast<float>(roll(1000) - 500)} / 100;
    };
    const char* layers[] = {"Ship", "ShipBullet", "ShipShield", "Enemy", "EnemyBullet", "CollideEnemy", "Default"};
    std::vector<Ref<Node>> nodes;
    int contacts = 0;
    std::function<void(const Contact&)> onBegin = [&](const Contact& contact) {
        ++contacts;
        // Whatever earlier callbacks of this step did, both sides must still be live.
        for (Collider* side : {contact.own, contact.collider})
            EXPECT_TRUE(side->IsActiveAndEnabled() && !side->IsPendingDestroy());
        EXPECT_TRUE(LayerTable::CollisionMask(contact.own->GetNode()->layer).Has(contact.other->layer));
        Node* victim = roll(2) ? contact.other : contact.own->GetNode();
        switch (roll(6)) {
            case 0: victim->Destroy(); break;
            case 1: victim->SetActive(false); break;
            case 2: contact.collider->SetEnabled(false); break;
            case 3: victim->ResetForPool(); break;
            case 4: victim->SetWorldPosition(randomPosition()); break;
            default: break;
        }
    };
    for (int frame = 0; frame < 600; ++frame) {
        // Refilled before each frame, so that the roll of 150 below always finds an entry. The
        // entry may still refer to a destroyed node, hence the checks.
        while (nodes.size() < 150) {
            ContactRecorder* added =
                Create("Thing", layers[roll(7)], randomPosition(), static_cast<float>(roll(50)) / 100);
            added->onBegin = onBegin;
            added->GetNode()->Add<Mover>()->velocity = randomPosition() / 8;
            nodes.push_back(added->GetNode());
        }
        Node* node = nodes[static_cast<size_t>(roll(150))];
        if (node) node->SetActive(!node->IsActive());
        // Undoes what the callback does in case 2, or ever more colliders would stay disabled.
        if (node) node->Get<CircleCollider>()->SetEnabled(true);
        if (roll(100) == 0) Scene::Clear();
        Scene::AdvanceFrame();
        // Drops destroyed nodes and those that have flown far away. The latter stay in the scene
        // but are replaced in the list.
        std::erase_if(nodes, [](const Ref<Node>& node) { return !node || node->WorldPosition().Length() > 20; });
    }
    // Without this, the test would also pass if nothing ever touched.
    EXPECT_GT(contacts, 500);
}

}   // namespace
