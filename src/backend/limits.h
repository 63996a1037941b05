#pragma once

#include <cstddef>

namespace backend {

// Allows `burst` at once, and after that one every `interval` seconds.
struct Rate {
    double interval;
    double burst;
};

// What one client may ask of the service. The message sizes are in protocol.h, since the game checks them too.
struct Limits {
    // A message.
    size_t jsonValues = 500;

    // A connection.
    Rate calls{1.0 / 20, 200};        // in the costs of the call table
    size_t bytesPerCost = 16 << 10;   // what a message costs on top
    Rate bulkMessages{10, 4};
    size_t queuedCalls = 100;
    size_t unsentBytes = 1 << 20;
    Rate overheadBytes{1.0 / 4096, 64 << 10};   // received outside messages: headers, pings, empty fragments
    double loginTimeout = 30;                   // s
    double messageTimeout = 30;                 // s from the first byte of a message to its last
    double silence = 60, silenceInDuel = 10;    // s without an answer to pings

    // A room.
    size_t roomKeys = 32;   // in each table
    size_t bufferedCalls = 32;

    // An account.
    int devices = 16;   // linking another one unlinks the oldest
    size_t userDataKeys = 16;
    size_t userDataKeySize = 64;       // bytes
    size_t userDataSize = 400 << 10;   // bytes under all keys together
    int statisticValue = 1'000'000;
    int boardStart = 10'000;
    Rate scoreChanges{10, 6};
    Rate chatTexts{4, 3};
    Rate supportMessages{120, 5};
    Rate eventBatches{10, 6};

    // An IP address.
    int connections = 100;
    Rate newAccounts{120, 30};   // pilot accounts count separately
    // Wrong passwords. Each name counts separately, so that guessing doesn't keep the pilot out from elsewhere. The
    // limit by name, from all addresses together, only stops a crowd.
    Rate wrongPasswords{12, 5};
    Rate wrongPasswordsByAddress{12, 30};
    Rate wrongPasswordsByName{1, 300};
    Rate signIns{3, 60};   // right passwords keep a worker busy too

    // Argon2id.
    size_t passwordMemory = 64 << 20;   // bytes
    unsigned passwordPasses = 2;
};

}   // namespace backend
