#include "platform/scene/ref.h"

namespace engine {

std::vector<uint32_t> Mortal::lives;

namespace {

// Leaked on purpose: static objects may be destroyed after it would be.
std::vector<uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<uint32_t>;
    return *slots;
}

}   // namespace

Mortal::Mortal() {
    if (FreeSlots().empty()) {
        slot = static_cast<uint32_t>(lives.size());
        lives.push_back(0);
    } else {
        slot = FreeSlots().back();
        FreeSlots().pop_back();
    }
}

Mortal::~Mortal() {
    EndRefs();
    FreeSlots().push_back(slot);
}

}   // namespace engine
