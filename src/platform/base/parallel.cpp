#include "platform/base/parallel.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

namespace {

constexpr unsigned maxThreads = 4;   // including the caller

class Pool {
public:
    Pool() {
        while (workers.size() + 1 < std::min(std::thread::hardware_concurrency(), maxThreads)) {
            workers.emplace_back([this](const std::stop_token& stop) {
                std::unique_lock lock(mutex);
                while (hasJobs.wait(lock, stop, [this] { return started < count; })) RunJobs(lock);
            });
        }
    }

    // The caller takes jobs too, so it never waits for a worker to wake up.
    void Run(size_t jobCount, const std::function<void(size_t)>& newJob) {
        std::unique_lock lock(mutex);
        job = &newJob;
        count = jobCount;
        started = finished = 0;
        if (count > 1) hasJobs.notify_all();
        RunJobs(lock);
        isDone.wait(lock, [this] { return finished == count; });
    }

private:
    void RunJobs(std::unique_lock<std::mutex>& lock) {
        while (started < count) {
            const size_t index = started++;
            lock.unlock();
            (*job)(index);
            lock.lock();
            if (++finished == count) isDone.notify_one();
        }
    }

    std::mutex mutex;
    std::condition_variable_any hasJobs, isDone;
    const std::function<void(size_t)>* job = nullptr;
    size_t count = 0, started = 0, finished = 0;
    std::vector<std::jthread> workers;   // last, so that they stop before the rest is destroyed
};

}   // namespace

void ParallelFor(size_t count, const std::function<void(size_t)>& job) {
    static Pool pool;
    pool.Run(count, job);
}

}   // namespace engine
