#include "platform/collision/layers.h"

#include "platform/base/log.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

struct Table {
    std::vector<std::string> names{"Default"};
    std::array<Layers, 32> met;
    Layers shots;

    Table() {
        std::filesystem::path file = FindResource("Data/layers.json");
        try {
            if (file.empty()) throw DataFault("there is no Data/layers.json: nothing meets anything");
            Read(Json::Load(file.string()));
        } catch (const DataFault& fault) {
            LogFault(fault.what());
        }
    }

    void Read(const Json& from) {
        const Json& meets = from["meets"];
        for (size_t index = 0; index < meets.Size(); ++index) {
            uint8_t layer = Number(meets.Key(index));
            for (const Json& other : meets[index].Items()) {
                uint8_t otherLayer = Number(other.AsText());
                met[layer].bits |= 1u << otherLayer;
                met[otherLayer].bits |= 1u << layer;
            }
        }
        for (const Json& shot : from["shots"].Items()) shots.bits |= 1u << Number(shot.AsText());
    }

    uint8_t Number(const std::string& name) {
        auto found = std::find(names.begin(), names.end(), name);
        if (found == names.end()) {
            if (names.size() == met.size()) throw DataFault("Data/layers.json: more than 32 layers");
            found = names.insert(names.end(), name);
        }
        return static_cast<uint8_t>(found - names.begin());
    }
};

const Table& All() {
    static const Table table;
    return table;
}

}   // namespace

Layer::Layer(std::string_view name) {
    const std::vector<std::string>& names = All().names;
    auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) LogFault("there is no layer \"" + std::string(name) + "\" in Data/layers.json");
    else number = static_cast<uint8_t>(found - names.begin());
}

const std::string& Layer::Name() const { return All().names[number]; }

void ReadValue(const Json& from, Layer& value, Reader& reader) {
    const std::vector<std::string>& names = All().names;
    if (std::find(names.begin(), names.end(), from.AsText()) != names.end()) value = Layer(from.AsText());
    else reader.Fault("\"" + from.AsText() + "\" is not a layer of Data/layers.json");
}

Json WriteValue(Layer value) { return value.Name(); }

void ReadValue(const Json& from, Layers& value, Reader& reader) {
    std::vector<Layer> layers;
    ReadValue(from, layers, reader);
    value = {};
    for (Layer layer : layers) value.bits |= Layers(layer).bits;
}

Json WriteValue(Layers value) {
    Json names = Json::MakeList();
    for (const std::string& name : All().names) {
        if (value.Has(Layer(name))) names.Add(name);
    }
    return names;
}

Layers LayerTable::MetBy(Layer layer) { return All().met[layer.number]; }
bool LayerTable::IsShot(Layer layer) { return All().shots.Has(layer); }
const std::vector<std::string>& LayerTable::Names() { return All().names; }

}   // namespace engine
