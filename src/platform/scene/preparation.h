#pragma once

namespace engine {

class Node;

// Called with each copy of a template before it comes to life, for what depends on the player: texts in their language.
inline void (*prepareCopy)(Node& copy) = nullptr;

}   // namespace engine
