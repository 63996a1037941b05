#include "platform/scene/ref.h"

namespace engine {

std::vector<uint32_t> Object::generations;

namespace {

// Leaked on purpose: static objects may be destroyed after it would be.
std::vector<uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<uint32_t>;
    return *slots;
}

}   // namespace

Object::Object() {
    if (FreeSlots().empty()) {
        slot = static_cast<uint32_t>(generations.size());
        generations.push_back(0);
    } else {
        slot = FreeSlots().back();
        FreeSlots().pop_back();
    }
}

Object::~Object() {
    InvalidateRefs();
    FreeSlots().push_back(slot);
}

}   // namespace engine
