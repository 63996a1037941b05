#pragma once

#include "game/core/singleton.h"
#include "game/services/online/connection.h"

namespace backend {
struct ServerAddress;
}

// The game's way to the online service. It chooses between the embedded service and a server, owns the main connection
// and advances all connections once a frame, also while the game is paused.
class OnlineService : public TSingleton<OnlineService> {
public:
    // Opens on first use.
    static Connection& Main();

    // Without a server, everything stays on this device, and the screens say so.
    static bool IsLocal() { return GetEndpoint()->IsEmbedded(); }
    // False for the embedded service and for a server on this machine.
    static bool NeedsNetwork() { return GetEndpoint()->NeedsNetwork(); }

    // Remembers the server for this and later runs; nullopt goes back to the embedded service. Call it before Main.
    static void ChooseServer(const std::optional<backend::ServerAddress>& server);
    static std::shared_ptr<Endpoint> GetEndpoint();
    // Replaces the player's choice, for tests; null restores it.
    static void SetEndpoint(std::shared_ptr<Endpoint> endpoint);

    void Update() override;
    // Waits up to a second for the answers to what was sent last.
    void AfterQuit() override;

private:
    std::shared_ptr<Endpoint> chosen;
    std::unique_ptr<Connection> main;
    PROPERTIES(TSingleton)
};
