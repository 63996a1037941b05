#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/io/record.h"

// Property types that refer to other content. They are validated, default values included, when a prefab is first
// instantiated. Like node and component pointers, they are required unless wrapped in Optional.

namespace engine {

// A string literal as a template argument.
template <size_t size>
struct StringLiteral {
    constexpr StringLiteral(const char (&literal)[size]) { std::copy_n(literal, size, text); }
    char text[size];
};

// Base of the references by name. They are strings, so code uses them as such.
struct AssetName : std::string {
    AssetName() = default;
    AssetName(const char* name) : std::string(name) {}
    AssetName(std::string name) : std::string(std::move(name)) {}
    AssetName(std::string_view name) : std::string(name) {}

protected:
    // Reports an error if the name is empty or the asset does not exist.
    void Require(bool exists, std::string_view what, Reader& reader) const;
    void RequirePrefab(std::string_view folder, Reader& reader) const;
};

// The name of a prefab in `folder`: PrefabName<"Prefabs/Effects/">.
template <StringLiteral folder>
struct PrefabName : AssetName {
    using AssetName::AssetName;
    std::string Path() const { return folder.text + *this; }
    void Validate(Reader& reader) const { RequirePrefab(folder.text, reader); }
    static std::string Describe() { return "prefab in Resources/" + std::string(folder.text); }
};
using PrefabPath = PrefabName<"">;

// The name of an atlas region: "Enemies/Worker1/body".
struct SpriteName : AssetName {
    using AssetName::AssetName;
    void Validate(Reader& reader) const;
    static std::string Describe() { return "picture"; }
};

// A reference that a prefab may leave out: Optional<Node*>, Optional<SpriteName>.
template <class Name>
struct Optional : Name {
    using Name::Name;
    void Validate(Reader& reader) const {
        if (!this->empty()) Name::Validate(reader);
    }
    static std::string Describe() { return Name::Describe() + ", optional"; }
};

template <class Type>
struct Optional<Type*> {
    Optional(Type* target = nullptr) : target(target) {}
    operator Type*() const { return target; }
    Type* operator->() const { return target; }
    static std::string Describe() { return Description<Type*>::Text() + ", optional"; }

    Type* target;
};

template <class Type>
void ReadValue(const Json& from, Optional<Type*>& value, Reader& reader) {
    ReadValue(from, value.target, reader);
}
template <class Type>
Json WriteValue(Optional<Type*> value) {
    return WriteValue(value.target);
}

}   // namespace engine
