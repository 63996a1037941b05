/*
 * Add appends jobs, Run executes them in order, and both signal waiters through one condition
 * variable.
 */
#include "platform/base/serial_queue.h"

namespace engine {

void SerialQueue::Add(std::function<void()> job) {
    std::lock_guard lock(mutex);
    jobs.push_back(std::move(job));
    changed.notify_all();
}

void SerialQueue::WaitUntilIdle() {
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return jobs.empty(); });
}

void SerialQueue::Run(const std::stop_token& stop) {
    std::unique_lock lock(mutex);
    while (changed.wait(lock, stop, [this] { return !jobs.empty(); })) {
        const std::function<void()>& job = jobs.front();
        // Unlocked so that jobs can be added meanwhile; appending to a deque keeps the reference
        // valid.
        lock.unlock();
        job();
        lock.lock();
        jobs.pop_front();
        changed.notify_all();
    }
}

}   // namespace engine
