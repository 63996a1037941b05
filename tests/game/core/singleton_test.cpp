/*
 * Checks that a singleton component is created on first use, that one placed in the scene
 * beforehand is used instead, and that a second one gives way by destroying its own node.
 */
#include "game/core/singleton.h"

#include <gtest/gtest.h>

namespace {

class Keeper : public TSingleton<Keeper> {
    PROPERTIES(TSingleton<Keeper>)
};
COMPONENT(Keeper)

TEST(Singleton, CreatedOnceOrFoundInScene) {
    EXPECT_FALSE(Keeper::HasInstance());
    Keeper* keeper = &Keeper::Instance();
    EXPECT_EQ(keeper->GetNode()->name, "[Keeper]");
    EXPECT_EQ(&Keeper::Instance(), keeper);
    Node* second = Node::Create("Second");
    second->Add<Keeper>();
    EXPECT_TRUE(second->IsPendingDestroy());

    Scene::Clear();
    EXPECT_FALSE(Keeper::HasInstance());
    Keeper* placed = Node::Create("Placed")->Add<Keeper>();
    EXPECT_EQ(&Keeper::Instance(), placed);
    Scene::Clear();
}

}   // namespace
