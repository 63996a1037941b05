#pragma once

#include <initializer_list>

#include "platform/scene/node.h"

namespace engine {

// A set of layers, such as those a ray or an explosion can hit. Prefabs list them by name.
struct Layers {
    uint32_t bits = 0;

    Layers() = default;
    Layers(Layer layer) : bits(1u << layer.number) {}
    Layers(std::string_view name) : Layers(Layer(name)) {}
    Layers(const char* name) : Layers(Layer(name)) {}
    Layers(std::initializer_list<std::string_view> names) {
        for (std::string_view name : names) bits |= Layers(name).bits;
    }
    bool Has(Layer layer) const { return bits >> layer.number & 1; }
    bool operator==(const Layers&) const = default;
};
void ReadValue(const Json& from, Layers& value, Reader& reader);
Json WriteValue(Layers value);
template <>
struct Description<Layers> {
    static std::string Text() { return "list of layers"; }
};

// The layers and their collision matrix, from Data/layers.json.
class LayerTable {
public:
    static Layers MetBy(Layer layer);
    // Whether the layer's colliders are swept, so that fast bullets cannot tunnel.
    static bool IsShot(Layer layer);
    static const std::vector<std::string>& Names();
};

}   // namespace engine
