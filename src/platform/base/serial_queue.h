#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// Runs jobs on a thread of its own, one after another. The destructor waits for all of them.
class SerialQueue {
public:
    ~SerialQueue() { WaitUntilIdle(); }

    void Add(std::function<void()> job);
    void WaitUntilIdle();

private:
    void Run(const std::stop_token& stop);

    std::mutex mutex;
    std::condition_variable_any changed;
    std::deque<std::function<void()>> jobs;   // the first stays while it runs
    std::jthread thread{[this](const std::stop_token& stop) { Run(stop); }};
};

}   // namespace engine
