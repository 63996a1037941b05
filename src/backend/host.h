#pragma once

#include <exception>
#include <map>

#include "backend/database.h"
#include "backend/outage_log.h"

namespace backend {

// What the service runs on: the server, or the game itself.
class Host {
public:
    using Work = std::function<void(Database&)>;
    using Done = std::function<void(const std::exception_ptr& failure)>;

    // Hashing a password takes a hundred times as long as a database call, so those calls have threads of their own.
    enum class Worker { Database, Passwords };

    virtual ~Host() = default;
    virtual double Now() const = 0;        // monotonic seconds; thread-safe
    virtual int64_t UtcTime() const = 0;   // s since 1970
    // Runs `work` on a thread that may block, and later `done` on the service's thread, with what `work` threw. `client`
    // is the IP address for which it is done, or a name of the service's own.
    virtual void RunOnWorker(Worker worker, const std::string& client, Work work, Done done) = 0;

    // Each kind is an outage of its own, so that a crowd doesn't hide a broken database.
    void ReportFailure(const std::string& failure, const std::string& kind = {}) {
        outages[kind].Report(failure, Now());
    }

private:
    std::map<std::string, OutageLog> outages;
};

// Returns what `work` threw, or null.
inline std::exception_ptr Try(const Host::Work& work, Database& database) {
    try {
        work(database);
        return nullptr;
    } catch (const std::exception&) {
        return std::current_exception();
    }
}

// The message of an exception.
inline std::string Describe(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return error.what();
    }
}

}   // namespace backend
