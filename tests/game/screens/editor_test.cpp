#include "game/data/levels/bezier_curve.h"
#include "game/data/levels/definitions.h"
#include "game/screens/developer/level_editor/slot_node.h"
#include "harness/world.h"

namespace {

SlotNode* Marker(Vec2 position, NodeType type = NodeType::Start) {
    Node* node = Node::Create("Marker");
    node->SetWorldPosition(position);
    auto* marker = node->Add<SlotNode>();
    marker->nodeType = type;
    return marker;
}

TEST(LevelEditor, ClonePath) {
    World world;
    SlotNode *source = Marker({0, 0}), *marker = Marker({0, 5}), *end = Marker({4, 5}, NodeType::End);
    const std::vector<Vec2> path{{1, 0}, {2, 0}};
    struct Case {
        bool hasEnd, isCloneShape, isCloneEnd;
        std::vector<Vec2> expected;
    };
    for (const Case& each : std::vector<Case>{{false, true, false, {{1, 5}, {2, 5}}},
                                              {false, false, false, {{1, 0}, {2, 5}}},
                                              {true, true, false, {{2, 5}, {4, 5}}},
                                              {true, true, true, {{1, 5}, {4, 5}}}}) {
        marker->endNode = each.hasEnd ? end : nullptr;
        marker->ClonePath(path, *source, each.isCloneShape, each.isCloneEnd);
        EXPECT_EQ(marker->enemyPath, each.expected);
        EXPECT_EQ(marker->doPath.waypoints, each.expected);
    }
    end->ClonePath(path, *source, true, true);
    EXPECT_TRUE(end->enemyPath.empty());
    marker->InversePath(true);
    EXPECT_EQ(marker->enemyPath, (std::vector<Vec2>{{-1, 5}, {-4, 5}}));
}

TEST(LevelEditor, NoPreviewIsLeftBehind) {
    World world;
    SlotNode* marker = Marker({0, 0});
    const Enemy enemy{.enemyName = "Worker1"};
    for (int load = 0; load < 3; ++load) marker->LoadEnemy(&enemy);
    marker->UnloadEnemy();
    world.Run(Time::frame);
    EXPECT_EQ(marker->GetNode()->ChildCount(), 0u);
}

TEST(LevelEditor, MarkersDeleteInPairsAndFloat) {
    World world;
    for (bool destroyDirectly : {false, true}) {
        Ref<SlotNode> start = Marker({0, 0}), end = Marker({1, 0}, NodeType::End);
        start->endNode = end;
        end->startNode = start;
        start->SetSlotName("3.2");
        end->SetSlotName("3.2");
        EXPECT_EQ(start->GetNode()->name + end->GetNode()->name, "3.2_s3.2_e");
        if (destroyDirectly) end->GetNode()->Destroy();
        else start->Delete();
        world.Run(2 * Time::frame);
        EXPECT_FALSE(start);
        EXPECT_FALSE(end);
    }
    SlotNode* floating = Marker({0, 0});
    floating->isFloating = true;
    world.Run(3.2f);
    EXPECT_NEAR(floating->GetNode()->WorldPosition().y, -6.4f, 0.05f);
    world.Run(0.1f);
    EXPECT_EQ(floating->GetNode()->WorldPosition(), Vec2{});
}

TEST(BezierCurve, OnePointPerStep) {
    for (auto [time, count] : std::vector<std::pair<float, size_t>>{{0.1f, 5}, {0.05f, 2}, {0.019f, 0}, {-1, 0}}) {
        auto points = BezierCurve::GetQuadraticBezierCurve(time, {0, 0}, {1, 2}, {2, 0});
        ASSERT_EQ(points.size(), count) << time;
        if (count > 0) EXPECT_EQ(points.back(), (Vec2{2, 0}));
    }
    EXPECT_EQ(BezierCurve::GetQuadraticBezierCurve(0.05f, {0, 0}, {1, 2}, {2, 0})[0], (Vec2{1, 1}));
    EXPECT_EQ(BezierCurve::GetCubicBezierCurve(0.05f, {0, 0}, {0, 2}, {2, 2}, {2, 0})[0], (Vec2{1, 1.5f}));
}

}   // namespace
