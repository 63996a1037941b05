#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

namespace backend {

// Allows `burst` at once, and after that one every `interval` seconds.
struct Rate {
    double interval;
    double burst;
};

// About what a row takes in the database besides its text, in bytes.
constexpr int64_t rowSize = 100;
// The same for a batch of analytics events. The disk needs less, but adding up millions of rows takes seconds.
constexpr int64_t eventRowSize = 1000;

// What one client may ask of the service. The message sizes are in protocol.h, since the game checks them too.
struct Limits {
    // A message.
    size_t jsonValues = 500;

    // A connection.
    Rate calls{1.0 / 20, 200};        // in the costs of the call table
    size_t bytesPerCost = 16 << 10;   // what a message costs on top
    Rate bulkMessages{10, 4};
    size_t unsentBytes = 1 << 20;
    double unsentTimeout = 60;                 // s without having read everything
    double loginTimeout = 30;                  // s
    double messageTimeout = 30;                // s from the first byte of a message to its last
    double silence = 60, silenceInDuel = 10;   // s without an answer to pings

    // A room.
    size_t roomKeys = 32;         // in each table
    size_t tableSize = 4 << 10;   // bytes, besides what is being set
    size_t bufferedCalls = 8;
    size_t relayedSize = 2 << 10;                   // bytes at once; the game sends up to 1.2 KB
    Rate relayedBytes{1.0 / (8 << 10), 64 << 10};   // to a player; the game sends 1 KB a second

    // An account.
    int devices = 16;   // linking another one unlinks the oldest
    size_t userDataKeys = 16;
    size_t userDataKeySize = 64;      // bytes
    size_t userDataSize = 64 << 10;   // bytes under all keys together; a finished career has 6 KB
    int levels = 128, stars = 384;    // what a save can hold, in the campaign and in hard mode
    int statisticValue = 1'000'000;   // of the other statistics
    int boardStart = 10'000;
    Rate scoreChanges{10, 6};
    Rate chatTexts{4, 3};
    Rate supportMessages{120, 5};
    size_t supportTextSize = 8 << 10;   // bytes
    Rate eventBatches{10, 6};
    size_t eventBatchSize = 96 << 10;   // bytes; the game's largest has 85 KB, after a long time offline

    // An IP address. Where many players share one, the operator allows it more connections and new players. Whatever is
    // written with `crowd` or `newcomers` grows with them.
    int connections = 100;
    int newPlayers = 30;   // an hour
    double crowd = std::max(connections / 100.0, 1.0), newcomers = std::max(newPlayers / 30.0, 1.0);
    int refusedConnections = 10;   // on top; they are only told why they are refused
    // Its shares of what all use. Beyond any of these, nothing more is read, and no call begins. What it may use at once
    // doesn't grow, as others wait for that long.
    Rate threadTime{10 / crowd, 0.5}, threadTimeInARow{2 / crowd, 0.005};   // s of the service's thread
    Rate databaseTime{10 / crowd, 3};   // s of a processor, for the database's threads
    Rate answeredBytes{1.0 / (1 << 20) / crowd, 8 << 20};
    // To the disk, which that wears. Beyond this, only the calls that need the database wait. A busy player causes 1 to
    // 2 KB a second, and a new one 300 KB at once.
    Rate writtenBytes{1.0 / (256 << 10) / crowd, (64 << 20) * crowd};
    // Beyond this, the rest of what it is sent waits.
    Rate sentBytes{1.0 / (3 << 19) / crowd, 128 << 10};
    size_t allUnsentBytes = 32 << 20;   // of memory
    // At once, against players elsewhere and at one other address, and beyond those as an invited guest.
    int foreignDuels = static_cast<int>(5 * crowd), duelsWithAddress = static_cast<int>(2 * crowd);
    int invitedDuels = static_cast<int>(3 * crowd);
    int signInsAtOnce = 32;   // the last ones of more would wait longer than a game does
    Rate chatTextsByAddress{0.5 / crowd, 40 * crowd};
    Rate chatBytesByAddress{1.0 / (256 << 10) / crowd, 1 << 20};   // sent to all listeners together
    Rate supportMessagesByAddress{600 / crowd, 20 * crowd};
    Rate newAccounts{3600.0 / newPlayers, static_cast<double>(newPlayers)};   // pilot accounts count separately
    // Bytes that stay for good: support messages, and by how much its accounts' data grows. This is 1 MB at once and
    // 1 MB a day. A new player's first backup has 3 KB.
    Rate storedBytes{1.0 / 12 / newcomers, (1 << 20) * newcomers};
    // Wrong passwords. Each name counts separately, so that guessing doesn't keep the pilot out from elsewhere. The
    // limit by name, from all addresses together, only stops a crowd.
    Rate wrongPasswords{60, 5};
    Rate wrongPasswordsByAddress{60 / crowd, 100 * crowd};   // a class that signs in at once mistypes some
    Rate wrongPasswordsByName{1, 300};
    Rate signIns{3 / crowd, 200 * crowd};   // right passwords keep a worker busy too; a player needs one or two

    Rate eventBytes{1.0 / (8 << 10) / crowd, (4 << 20) * crowd};   // a player sends about 50 a second

    // All players together.
    int64_t allEventsSize = int64_t{4} << 30;   // bytes; beyond this the oldest are deleted

    // Argon2id.
    size_t passwordMemory = 64 << 20;   // bytes
    unsigned passwordPasses = 2;
};

}   // namespace backend
