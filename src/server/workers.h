#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "backend/host.h"
#include "server/event_loop.h"

namespace server {

// Threads for work that blocks, each with a database connection of its own.
class Workers {
public:
    using Worker = backend::Host::Worker;

    // The last `passwordWorkers` of them do nothing but hash passwords.
    Workers(EventLoop& loop, std::vector<std::unique_ptr<backend::Database>> databases, size_t passwordWorkers);

    // `done` runs on the loop's thread.
    void Run(Worker worker, backend::Host::Work work, backend::Host::Done done);
    // For the loop's thread after the loop has stopped: waits for all work, including what its `done` adds, and
    // ends the threads.
    void Finish();

private:
    struct Job {
        backend::Host::Work work;
        backend::Host::Done done;
        std::exception_ptr failure;
    };

    struct Queue {
        std::deque<Job> jobs;
        std::condition_variable_any hasJobs;
    };

    void Work(const std::stop_token& stop, Queue& queue, backend::Database& database);
    void Collect();

    const std::vector<std::unique_ptr<backend::Database>> databases;
    const EventLoop::Callback wakeLoop;
    size_t unfinished = 0;   // the loop's thread only

    std::mutex mutex;
    Queue databaseCalls, passwordCalls;
    std::condition_variable hasFinished;
    std::deque<Job> finished;
    std::vector<std::jthread> threads;
};

}   // namespace server
