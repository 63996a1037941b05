#include "platform/io/preferences.h"

#include <map>

#include "platform/base/log.h"
#include "platform/io/files.h"
#include "platform/io/json.h"

namespace engine {

namespace {

struct Store {
    std::string file;
    std::map<std::string, Json, std::less<>> values;
    bool changed = false, saveSoon = false;

    void Load(const std::string& from) {
        *this = Store{.file = from};
        std::optional<std::string> text = ReadFile(file);
        if (!text) return;
        try {
            Json parsed = Json::Parse(*text);
            if (!parsed.IsObject()) throw DataError("should be an object");
            for (size_t index = 0; index < parsed.Size(); ++index) values[parsed.Key(index)] = parsed[index];
        } catch (const DataError& error) {
            LogError(file + ": " + error.what());
            QuarantineFile(file);
        }
    }
};

std::string File() { return DataFolder() + "/preferences.json"; }

Store& Current() {
    static Store store;
    if (store.file != File()) store.Load(File());
    return store;
}

const Json* Find(std::string_view key) {
    const auto& values = Current().values;
    auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

void Put(std::string_view key, Json value) {
    Store& store = Current();
    auto [entry, inserted] = store.values.try_emplace(std::string(key));
    if (!inserted && entry->second.GetType() == value.GetType() && entry->second == value) return;
    entry->second = std::move(value);
    store.changed = true;
}

}   // namespace

int Preferences::Get(std::string_view key, int fallback) {
    const Json* found = Find(key);
    return found ? static_cast<int>(found->AsInt(fallback)) : fallback;
}

float Preferences::Get(std::string_view key, float fallback) {
    const Json* found = Find(key);
    return found ? static_cast<float>(found->AsNumber(fallback)) : fallback;
}

std::string Preferences::Get(std::string_view key, std::string_view fallback) {
    const Json* found = Find(key);
    return found && found->IsString() ? found->AsString() : std::string(fallback);
}

void Preferences::Set(std::string_view key, int value) { Put(key, value); }
void Preferences::Set(std::string_view key, float value) { Put(key, value); }
void Preferences::Set(std::string_view key, std::string_view value) { Put(key, value); }

bool Preferences::Has(std::string_view key) { return Find(key) != nullptr; }

void Preferences::Delete(std::string_view key) {
    Store& store = Current();
    auto found = store.values.find(key);
    if (found == store.values.end()) return;
    store.values.erase(found);
    store.changed = true;
}

void Preferences::DeleteAll() {
    Current().values.clear();
    Current().changed = true;
}

void Preferences::Save() {
    Store& store = Current();
    store.saveSoon = false;
    if (!store.changed) return;
    Json all = Json::MakeObject();
    for (const auto& [key, value] : store.values) all.Set(key, value);
    store.changed = !WriteFile(store.file, all.Write(true));
}

void Preferences::SaveSoon() { Current().saveSoon = true; }

void Preferences::OnFrameEnd() {
    if (Current().saveSoon) Save();
}

void Preferences::Load() { Current().Load(File()); }

}   // namespace engine
