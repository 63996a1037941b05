#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "backend/host.h"
#include "server/event_loop.h"
#include "server/shares.h"

namespace server {

// Threads for work that blocks, each with a database connection of its own. Those for whom there is work take turns,
// unless they have used up their share, and nobody has more than half of the threads.
class Workers {
public:
    using Worker = backend::Host::Worker;

    // The last `passwordWorkers` of them do nothing but hash passwords.
    Workers(EventLoop& loop, Shares& shares, std::vector<std::unique_ptr<backend::Database>> databases,
            size_t passwordWorkers);

    // `done` runs on the loop's thread, at the expense of `client`.
    void Run(Worker worker, const std::string& client, backend::Host::Work work, backend::Host::Done done);
    // For the loop's thread after the loop has stopped: waits for all work, and ends the threads.
    void Finish();

private:
    struct Queue;
    struct Job {
        Queue* queue;
        std::string client;
        backend::Host::Work work;
        backend::Host::Done done;
        std::exception_ptr failure;
    };
    struct Client {
        std::deque<Job> waiting;
        size_t running = 0;   // until the loop's thread has charged for the result
    };
    struct Queue {
        size_t threadCount = 0;
        std::unordered_map<std::string, Client> clients;   // those with jobs
        std::deque<std::string> turns;                     // of those with waiting jobs, the next one first
        std::condition_variable_any hasJobs;

        void Add(Job job);
        void Finish(const std::string& client);
    };

    std::optional<Job> Take(Queue& queue);
    void WakeWaiting();
    void Work(const std::stop_token& stop, Queue& queue, backend::Database& database);
    void Collect();

    const std::vector<std::unique_ptr<backend::Database>> databases;
    Shares& shares;
    const EventLoop::Callback wakeLoop;
    size_t unfinished = 0;   // the loop's thread only

    std::mutex mutex;   // for what follows
    bool isFinishing = false;
    Queue databaseCalls, passwordCalls;
    std::condition_variable hasFinished;
    std::deque<Job> finished;
    std::vector<std::jthread> threads;
};

}   // namespace server
