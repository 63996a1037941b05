#include "game/core/singleton.h"

#include <gtest/gtest.h>

namespace {

class Keeper : public TSingleton<Keeper> {
    AUTHORED(TSingleton<Keeper>)
};
COMPONENT(Keeper)

TEST(Singleton, CreatedOnceOrFoundInScene) {
    EXPECT_FALSE(Keeper::HasInstance());
    Keeper* keeper = &Keeper::Instance();
    EXPECT_EQ(keeper->GetNode()->name, "[Keeper]");
    EXPECT_EQ(&Keeper::Instance(), keeper);
    Node* second = Node::Make("Second");
    second->Add<Keeper>();
    EXPECT_TRUE(second->IsDoomed());

    Stage::Clear();
    EXPECT_FALSE(Keeper::HasInstance());
    Keeper* placed = Node::Make("Placed")->Add<Keeper>();
    EXPECT_EQ(&Keeper::Instance(), placed);
    Stage::Clear();
}

}   // namespace
