#include "server/workers.h"

#include <algorithm>
#include <ctime>
#include <utility>

namespace server {

namespace {

constexpr int tickInterval = 10;           // ms
constexpr double maxCollectTime = 0.001;   // s, before the sockets have their turn

// How long this thread has kept a processor busy. With a slow disk, or a database elsewhere, calls mostly wait.
double ThreadSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}   // namespace

Workers::Workers(EventLoop& loop, Shares& shares, std::vector<std::unique_ptr<backend::Database>> opened,
                 size_t passwordWorkers)
    : databases(std::move(opened)), shares(shares), wakeLoop(loop.OnWake([this] { Collect(); })) {
    loop.Every(tickInterval, [this] { WakeWaiting(); });
    passwordCalls.threadCount = passwordWorkers;
    databaseCalls.threadCount = databases.size() - passwordWorkers;
    for (const auto& database : databases) {
        Queue& queue = threads.size() < databaseCalls.threadCount ? databaseCalls : passwordCalls;
        threads.emplace_back([this, &queue, &database](const std::stop_token& stop) { Work(stop, queue, *database); });
    }
}

void Workers::Queue::Add(Job job) {
    Client& client = clients[job.client];
    if (client.waiting.empty()) turns.push_back(job.client);
    client.waiting.push_back(std::move(job));
}

std::optional<Workers::Job> Workers::Take(Queue& queue) {
    auto& [threadCount, clients, turns, hasJobs] = queue;
    const size_t most = std::max<size_t>(threadCount / 2, 1);
    const auto turn = std::ranges::find_if(turns, [&](const std::string& name) {
        return clients[name].running < most && (isFinishing || shares.HasDatabaseLeft(name));
    });
    if (turn == turns.end()) return {};
    Client& client = clients[*turn];
    Job job = std::move(client.waiting.front());
    client.waiting.pop_front();
    ++client.running;
    turns.erase(turn);
    if (!client.waiting.empty()) turns.push_back(job.client);
    return job;
}

void Workers::Queue::Finish(const std::string& name) {
    const auto client = clients.find(name);
    if (--client->second.running == 0 && client->second.waiting.empty()) clients.erase(client);
}

void Workers::Run(Worker worker, const std::string& client, backend::Host::Work work, backend::Host::Done done) {
    Queue& queue = worker == Worker::Database ? databaseCalls : passwordCalls;
    ++unfinished;
    {
        std::lock_guard lock(mutex);
        queue.Add({&queue, client, std::move(work), std::move(done), {}});
    }
    queue.hasJobs.notify_one();
}

// As time brings new shares.
void Workers::WakeWaiting() {
    std::lock_guard lock(mutex);
    for (Queue* queue : {&databaseCalls, &passwordCalls}) {
        if (!queue->turns.empty()) queue->hasJobs.notify_all();
    }
}

void Workers::Work(const std::stop_token& stop, Queue& queue, backend::Database& database) {
    std::unique_lock lock(mutex);
    std::optional<Job> job;
    while (queue.hasJobs.wait(lock, stop, [&] { return (job = Take(queue)).has_value(); })) {
        lock.unlock();
        const double start = ThreadSeconds();
        const int64_t written = database.BytesWritten();
        job->failure = backend::Try(job->work, database);
        if (&queue == &databaseCalls)
            shares.ChargeDatabase(job->client, ThreadSeconds() - start, database.BytesWritten() - written);
        lock.lock();
        finished.push_back(*std::exchange(job, {}));
        // Unlocked, or the woken loop could take this thread's core and then wait for its lock.
        lock.unlock();
        hasFinished.notify_one();
        wakeLoop();
        lock.lock();
    }
}

void Workers::Collect() {
    const double end = MonotonicSeconds() + maxCollectTime;
    for (double now = 0; now < end;) {
        std::unique_lock lock(mutex);
        if (finished.empty()) return;
        const Job job = std::move(finished.front());
        finished.pop_front();
        lock.unlock();
        --unfinished;
        now = MonotonicSeconds();
        job.done(job.failure);
        shares.ChargeTime(job.client, now);
        lock.lock();
        job.queue->Finish(job.client);
        if (!job.queue->turns.empty()) job.queue->hasJobs.notify_one();
    }
    wakeLoop();
}

void Workers::Finish() {
    {
        std::lock_guard lock(mutex);
        isFinishing = true;
    }
    WakeWaiting();
    while (unfinished > 0) {
        std::unique_lock lock(mutex);
        hasFinished.wait(lock, [this] { return !finished.empty(); });
        lock.unlock();
        Collect();
    }
    threads.clear();   // none may wake the loop once its handles are closed
}

}   // namespace server
