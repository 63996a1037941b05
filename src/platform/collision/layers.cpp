/*
 * Loads the named collision layers once from a JSON file and answers questions about them by
 * number. Names get consecutive numbers as they are first met, starting with Default at 0, and a
 * number is both an index into the masks and a bit position inside them. A missing file or a
 * DataError while reading is logged, and whatever was read before it stays in force. Layers and
 * masks are converted to and from JSON by name, so stored values survive a reordering of the file
 * that changes the numbers.
 */
#include "platform/collision/layers.h"

#include "platform/base/log.h"
#include "platform/base/settings.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

const std::string& TablePath() { return GetEngineSettings().collisionLayers; }

struct Table {
    std::vector<std::string> names{"Default"};
    std::array<LayerMask, 32> masks;
    LayerMask swept;

    Table() {
        std::filesystem::path file = FindResource(TablePath());
        try {
            if (file.empty()) throw DataError(TablePath() + " is missing; collisions are disabled");
            Read(Json::Load(file.string()));
        } catch (const DataError& error) {
            LogError(error.what());
        }
    }

    // Works with plain numbers because constructing a Layer from a name calls GetTable, which must
    // not be re-entered while its static table is still being built.
    void Read(const Json& from) {
        const Json& meets = from["meets"];
        for (size_t index = 0; index < meets.Size(); ++index) {
            uint8_t layer = FindOrAdd(meets.Key(index));
            for (const Json& other : meets[index].Items()) {
                uint8_t otherLayer = FindOrAdd(other.AsString());
                masks[layer].bits |= 1u << otherLayer;
                // Setting both directions keeps the matrix symmetric, so a pair needs listing
                // under only one of its layers.
                masks[otherLayer].bits |= 1u << layer;
            }
        }
        for (const Json& name : from["shots"].Items()) swept.bits |= 1u << FindOrAdd(name.AsString());
    }

    uint8_t FindOrAdd(const std::string& name) {
        auto found = std::find(names.begin(), names.end(), name);
        if (found == names.end()) {
            // A layer's number must stay below 32 to have a bit in the masks.
            if (names.size() == masks.size()) throw DataError(TablePath() + ": more than 32 layers");
            found = names.insert(names.end(), name);
        }
        return static_cast<uint8_t>(found - names.begin());
    }
};

const Table& GetTable() {
    static const Table table;
    return table;
}

}   // namespace

Layer::Layer(std::string_view name) {
    const std::vector<std::string>& names = GetTable().names;
    auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) LogError("layer \"" + std::string(name) + "\" is not defined in " + TablePath());
    else number = static_cast<uint8_t>(found - names.begin());
}

const std::string& Layer::Name() const { return GetTable().names[number]; }

void ReadValue(const Json& from, Layer& value, Reader& reader) {
    const std::vector<std::string>& names = GetTable().names;
    // Looked up first so that an unknown name is reported through the reader and leaves the value
    // unchanged.
    if (std::find(names.begin(), names.end(), from.AsString()) != names.end()) value = Layer(from.AsString());
    else reader.Error("\"" + from.AsString() + "\" is not a layer in " + TablePath());
}

Json WriteValue(Layer value) { return value.Name(); }

void ReadValue(const Json& from, LayerMask& value, Reader& reader) {
    std::vector<Layer> layers;
    ReadValue(from, layers, reader);
    value = {};
    for (Layer layer : layers) value.bits |= LayerMask(layer).bits;
}

Json WriteValue(LayerMask value) {
    Json names = Json::MakeArray();
    for (const std::string& name : GetTable().names) {
        if (value.Has(Layer(name))) names.Add(name);
    }
    return names;
}

LayerMask LayerTable::CollisionMask(Layer layer) { return GetTable().masks[layer.number]; }
bool LayerTable::IsSwept(Layer layer) { return GetTable().swept.Has(layer); }
const std::vector<std::string>& LayerTable::Names() { return GetTable().names; }

}   // namespace engine
