#pragma once

#include <string>

#include "platform/io/record.h"

namespace engine {

// The name of a sound effect or music track, e.g. "boss_warning". An unknown name in a prefab is a load error.
struct AudioClip {
    std::string name;

    AudioClip() = default;
    AudioClip(const char* name) : name(name) {}
    AudioClip(std::string name) : name(std::move(name)) {}

    bool IsEmpty() const { return name.empty(); }
    bool Exists() const;
    bool operator==(const AudioClip&) const = default;
};

void ReadValue(const Json& from, AudioClip& value, Reader& reader);
inline Json WriteValue(const AudioClip& value) { return value.name; }
template <>
struct Description<AudioClip> {
    static std::string Text() { return "name of a sound"; }
};

}   // namespace engine
