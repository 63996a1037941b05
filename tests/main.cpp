#include <gtest/gtest.h>

#include "game/app/engine_settings.h"
#include "platform/io/resources.h"
#include "platform/scene/prefab.h"

namespace {

// Prefabs that a test adds without a World end with the test.
class PrefabCleaner : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override { Prefab::ClearCache(); }
};

}   // namespace

int main(int argc, char** argv) {
    GTEST_FLAG_SET(shuffle, true);   // no test may depend on another; --gtest_random_seed=N repeats an order
    IncludeTestResources();
    SetEngineSettings(GameEngineSettings());
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new PrefabCleaner);
    return RUN_ALL_TESTS();
}
