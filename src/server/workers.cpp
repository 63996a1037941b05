#include "server/workers.h"

#include <utility>

namespace server {

Workers::Workers(EventLoop& loop, std::vector<std::unique_ptr<backend::Database>> opened)
    : databases(std::move(opened)), wakeLoop(loop.OnWake([this] { Collect(); })) {
    for (const auto& database : databases)
        threads.emplace_back([this, &database](const std::stop_token& stop) { Work(stop, *database); });
}

void Workers::Run(backend::Host::Work work, backend::Host::Done done) {
    ++unfinished;
    {
        std::lock_guard lock(mutex);
        waiting.push_back({std::move(work), std::move(done)});
    }
    hasWaiting.notify_one();
}

void Workers::Work(const std::stop_token& stop, backend::Database& database) {
    std::unique_lock lock(mutex);
    while (hasWaiting.wait(lock, stop, [this] { return !waiting.empty(); })) {
        Job job = std::move(waiting.front());
        waiting.pop_front();
        lock.unlock();
        job.failure = backend::Try(job.work, database);
        lock.lock();
        finished.push_back(std::move(job));
        // Unlocked, or the woken loop could take this thread's core and then wait for its lock.
        lock.unlock();
        hasFinished.notify_one();
        wakeLoop();
        lock.lock();
    }
}

void Workers::Collect() {
    std::unique_lock lock(mutex);
    const std::deque<Job> jobs = std::exchange(finished, {});
    lock.unlock();
    unfinished -= jobs.size();
    for (const Job& job : jobs) job.done(job.failure);
}

void Workers::Finish() {
    while (unfinished > 0) {
        std::unique_lock lock(mutex);
        hasFinished.wait(lock, [this] { return !finished.empty(); });
        lock.unlock();
        Collect();
    }
    threads.clear();   // none may wake the loop once its handles are closed
}

}   // namespace server
