#include <gtest/gtest.h>

#include <csignal>

#include "game/app/engine_settings.h"
#include "platform/io/resources.h"
#include "platform/net/web_socket.h"
#include "platform/scene/prefab.h"

namespace {

// Prefabs that a test adds without a World end with the test.
class PrefabCleaner : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override { Prefab::ClearCache(); }
};

// Under nohup, or in the background of a script, this program ignores these signals. The programs that tests start and
// end by a signal would inherit that, but they don't inherit a handler.
void IgnoreSignalsAlone() {
    for (const int signal : {SIGINT, SIGHUP}) {
        if (std::signal(signal, [](int) {}) != SIG_IGN) std::signal(signal, SIG_DFL);
    }
}

}   // namespace

int main(int argc, char** argv) {
    GTEST_FLAG_SET(shuffle, true);   // no test may depend on another; --gtest_random_seed=N repeats an order
    IgnoreSignalsAlone();
    IncludeTestResources();
    SetEngineSettings(GameEngineSettings());
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new PrefabCleaner);
    const int result = RUN_ALL_TESTS();
    WebSocket::FinishClosing();   // or what their threads still use could look like leaks
    return result;
}
