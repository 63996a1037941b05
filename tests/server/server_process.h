#pragma once

#include "backend/server_address.h"
#include "harness/process.h"
#include "harness/test_database.h"

// What the servers of one service share: a data folder, deleted afterwards, and a database.
class Deployment {
public:
    explicit Deployment(DatabaseKind kind = DatabaseKind::SQLite);
    ~Deployment();
    Deployment(const Deployment&) = delete;

    // `arguments` with the options for the folder and the database.
    std::vector<std::string> Arguments(std::vector<std::string> arguments) const;
    // From now on, GetTitleData returns 250 KB, which soon fill the socket of a client that doesn't read. For SQLite,
    // once a server has run.
    void PublishMuchTitleData() const;

    const std::string folder;
    const std::string database;   // empty for SQLite
};

// The real server program, running on loopback.
class ServerProcess : public Process {
public:
    // Waits until it has printed its address.
    explicit ServerProcess(const Deployment& deployment, const std::vector<std::string>& options = {});

    // Sends SIGTERM and expects a clean end without a logged error, unless that contains `allowedError`.
    void Stop(const std::string& allowedError = {});

    backend::ServerAddress address;
};

// Runs frames at wall-clock speed. Returns false on a timeout.
bool PlayUntil(const std::function<bool()>& condition, double seconds = 60);
