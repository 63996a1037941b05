#include "server/workers.h"

#include <utility>

namespace server {

Workers::Workers(EventLoop& loop, std::vector<std::unique_ptr<backend::Database>> opened, size_t passwordWorkers)
    : databases(std::move(opened)), wakeLoop(loop.OnWake([this] { Collect(); })) {
    for (const auto& database : databases) {
        Queue& queue = threads.size() + passwordWorkers < databases.size() ? databaseCalls : passwordCalls;
        threads.emplace_back([this, &queue, &database](const std::stop_token& stop) { Work(stop, queue, *database); });
    }
}

void Workers::Run(Worker worker, backend::Host::Work work, backend::Host::Done done) {
    Queue& queue = worker == Worker::Database ? databaseCalls : passwordCalls;
    ++unfinished;
    {
        std::lock_guard lock(mutex);
        queue.jobs.push_back({std::move(work), std::move(done)});
    }
    queue.hasJobs.notify_one();
}

void Workers::Work(const std::stop_token& stop, Queue& queue, backend::Database& database) {
    std::unique_lock lock(mutex);
    while (queue.hasJobs.wait(lock, stop, [&] { return !queue.jobs.empty(); })) {
        Job job = std::move(queue.jobs.front());
        queue.jobs.pop_front();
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
