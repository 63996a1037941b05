#pragma once

namespace engine {

class Node;

// Called for each prefab instance before it is activated. The game uses it to localise text.
inline void (*onInstantiate)(Node& instance) = nullptr;

}   // namespace engine
