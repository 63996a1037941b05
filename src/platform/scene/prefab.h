#pragma once

#include <memory>

#include "platform/scene/node.h"

namespace engine {

// A node hierarchy loaded from a file, ready to be instantiated. Prefabs and scenes share one format:
// lower-case keys describe the node, capitalised keys are its components.
//
//     { "name": "Body", "drawing": "Enemies/Worker1", "children": [{ "name": "charge", "active": false }] }
//
// "drawing" adds a child with a sprite for each moving part of the drawing; "children" overrides those and adds others.
class Prefab {
public:
    // Loads and caches a prefab, such as "Prefabs/Enemies/Worker1". Logs an error and returns null if the file is
    // missing or malformed.
    static const Prefab* Load(std::string_view path);
    static bool Exists(std::string_view path);
    // For tests: registers a prefab that has no file, or replaces one that has, until ClearCache().
    static void Add(std::string_view path, const Json& from);
    // Forgets all loaded and added prefabs. Pointers from Load() become invalid, so clear the scene first.
    static void ClearCache();
    static std::shared_ptr<const Prefab> Read(const Json& from, const std::string& path);
    // Returns the JSON with every "from" replaced by the prefab that it names, ready for Read.
    static Json ResolveBases(const Json& from);
    // Reads the file, bypassing the cache. Throws DataError if it is malformed.
    static std::shared_ptr<const Prefab> ReadFile(const std::string& path);

    // The instance is named after the prefab, plus "(Clone)".
    Node* Instantiate(Node* parent = nullptr) const;
    Node* Instantiate(Vec2 position, float rotation = 0, Node* parent = nullptr) const;

    // Returns an instance that has its properties but is never activated, for inspecting a prefab.
    std::unique_ptr<Node> InstantiateDetached() const;

    // For scenes: instantiates the root's children as top-level nodes.
    void InstantiateChildren() const;

    // Whether the file is marked "abstract": an incomplete base for other prefabs, which is validated as part of them.
    bool IsAbstract() const { return isAbstract; }
    const std::string& Name() const { return name; }
    // Whether the root node has a component of exactly this type.
    bool Has(const std::type_info& type) const;

private:
    struct ComponentData {
        const ComponentClass* componentClass;
        Json properties;
        bool enabled = true;
    };
    // Properties to apply once the whole hierarchy has been built.
    using PendingProperties = std::vector<std::pair<Component*, const ComponentData*>>;

    std::unique_ptr<Node> Build(PendingProperties& values) const;
    void ApplyProperties(const PendingProperties& values, Node* root) const;
    static void Validate(const PendingProperties& values, Reader& reader);
    Node* Instantiate(Node* parent, const Vec2* position, float rotation) const;

    std::string path, name, tag;
    Layer layer;
    bool active = true, realTime = false, isAbstract = false;
    Vec2 localPosition, localScale{1, 1};
    float localRotation = 0;
    std::vector<ComponentData> components;
    std::vector<std::shared_ptr<const Prefab>> children;
    mutable bool checked = false;   // only the first instance is validated
};

// Instantiates a prefab by path. Returns null if it doesn't exist.
Node* Instantiate(std::string_view path, Node* parent = nullptr);
Node* Instantiate(std::string_view path, Vec2 position, float rotation = 0, Node* parent = nullptr);

}   // namespace engine
