#include "platform/io/preferences.h"

#include <zlib.h>

#include <cstdio>
#include <map>
#include <utility>

#include "platform/io/files.h"
#include "platform/io/json.h"
#include "platform/io/save_files.h"

namespace engine {

namespace {

using Values = std::map<std::string, Json, std::less<>>;

// The checksum is the object's first entry and covers the bytes after it. Files without one are accepted.
constexpr std::string_view checksumPrefix = R"({"checksum": ")";

std::string ChecksumEntry(std::string_view rest) {
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08lx", crc32_z(0, reinterpret_cast<const Bytef*>(rest.data()), rest.size()));
    return std::string(checksumPrefix) + digits + "\",";
}

bool HasWrongChecksum(std::string_view text) {
    if (!text.starts_with(checksumPrefix)) return false;
    return !text.starts_with(ChecksumEntry(text.substr(std::min(ChecksumEntry("").size(), text.size()))));
}

std::string Serialize(const Values& values) {
    if (values.empty()) return "{}";
    Json all = Json::MakeObject();
    for (const auto& [key, value] : values) all.Add(key, value);
    std::string rest = all.Write(true).substr(1);   // after the opening brace
    return ChecksumEntry(rest) + rest;
}

Values Parse(const std::string& text) {
    Json parsed = Json::Parse(text);
    if (!parsed.IsObject()) throw DataError("should be an object");
    Values values;
    for (size_t index = 0; index < parsed.Size(); ++index) values[parsed.Key(index)] = parsed[index];
    values.erase("checksum");
    return values;
}

struct Store {
    std::string file;
    Values values;
    bool changed = false, saveSoon = false;

    void Load(const std::string& from) {
        *this = Store{.file = from};
        // Values with a wrong checksum stay unless the previous version is usable: they are better than nothing.
        SaveFiles::Result result = SaveFiles::Read(file, [this](const std::string& text) {
            values = Parse(text);
            if (HasWrongChecksum(text)) throw DataError("wrong checksum");
        });
        changed = result == SaveFiles::Result::Damaged;
        // The game goes on as a new player, whose other files must not replace the real ones either.
        if (result == SaveFiles::Result::Unreadable) SaveFiles::Protect(DataFolder());
    }
};

std::string File() { return DataFolder() + "/preferences.json"; }

// Unlike Current, it loads nothing, so that a frame without preferences never reads the disk.
Store& Latest() {
    static Store store;
    return store;
}

Store& Current() {
    Store& store = Latest();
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

std::string Preferences::GetJson(std::string_view key) {
    const Json* found = Find(key);
    return found ? found->Write() : "null";
}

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

std::map<std::string, Json> Preferences::Take(std::string_view prefix) {
    Store& store = Current();
    std::map<std::string, Json> taken;
    for (auto next = store.values.lower_bound(prefix); next != store.values.end() && next->first.starts_with(prefix);) {
        taken.insert(store.values.extract(next++));
        store.changed = true;
    }
    return taken;
}

void Preferences::PutBack(const std::map<std::string, Json>& values) {
    for (const auto& [key, value] : values) Put(key, value);
}

bool Preferences::Save() {
    SaveFiles::Flush();   // an earlier write may fail, and then has to be repeated
    SaveInBackground();
    SaveFiles::Flush();
    return !Current().changed;
}

void Preferences::SaveInBackground(std::function<void(bool)> onDone) {
    if (beforeSave) beforeSave();
    Store& store = Current();
    store.saveSoon = false;
    if (!std::exchange(store.changed, false) && !onDone) return;   // an earlier write may still fail
    SaveFiles::WriteInBackground(store.file, Serialize(store.values),
                                 [&store, onDone = std::move(onDone)](bool isWritten) {
                                     store.changed |= !isWritten;
                                     if (onDone) onDone(isWritten);
                                 });
}

void Preferences::SaveSoon() { Current().saveSoon = true; }

void Preferences::OnFrameEnd() {
    SaveFiles::Update();
    if (Latest().saveSoon) SaveInBackground();
}

void Preferences::Load() { Current().Load(File()); }

}   // namespace engine
