#pragma once

#include <initializer_list>

#include "platform/scene/node.h"

namespace engine {

// A set of layers, such as those a ray or an explosion can hit. Prefabs list them by name.
struct LayerMask {
    uint32_t bits = 0;

    LayerMask() = default;
    LayerMask(Layer layer) : bits(1u << layer.number) {}
    LayerMask(std::string_view name) : LayerMask(Layer(name)) {}
    LayerMask(const char* name) : LayerMask(Layer(name)) {}
    LayerMask(std::initializer_list<std::string_view> names) {
        for (std::string_view name : names) bits |= LayerMask(name).bits;
    }
    bool Has(Layer layer) const { return bits >> layer.number & 1; }
    bool operator==(const LayerMask&) const = default;
};
void ReadValue(const Json& from, LayerMask& value, Reader& reader);
Json WriteValue(LayerMask value);
template <>
struct Description<LayerMask> {
    static std::string Text() { return "list of layers"; }
};

// The layers and their collision matrix, from the file named by EngineSettings::collisionLayers.
class LayerTable {
public:
    static LayerMask CollisionMask(Layer layer);
    // Whether the layer's colliders are swept, so that fast bullets cannot tunnel.
    static bool IsSwept(Layer layer);
    static const std::vector<std::string>& Names();
};

}   // namespace engine
