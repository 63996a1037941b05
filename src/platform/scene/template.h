#pragma once

#include <memory>

#include "platform/scene/node.h"

namespace engine {

// A node as it stands in a file, with all below it, ready to be copied. One format serves templates and scenes:
// keys in lower case describe the node, keys with a capital are its components.
//
//     { "name": "Body", "drawing": "Enemies/Worker1", "children": [{ "name": "charge", "active": false }] }
//
// gives the node a child with a sprite for each moving part of the drawing; "children" changes them and adds others.
class Template {
public:
    // By path, "Prefabs/Enemies/Worker1"; none, with a line in the log, when the file is missing or broken.
    static const Template* Load(std::string_view path);
    // Makes one known that no file holds, for tests.
    static void Add(std::string_view path, const Json& from);
    static std::shared_ptr<const Template> Read(const Json& from, const std::string& path);
    // The file as it is now. Throws DataFault when it is broken.
    static std::shared_ptr<const Template> ReadFile(const std::string& path);

    // The new node is named after the template, with "(Clone)" behind it.
    Node* Copy(Node* parent = nullptr) const;
    Node* Copy(Vec2 position, float rotation = 0, Node* parent = nullptr) const;

    // Has its values but never comes to life: for looking at what a template holds.
    std::unique_ptr<Node> CopyAside() const;

    // For scenes: the file's children become the scene's own nodes.
    void CopyChildren() const;

    const std::string& Name() const { return name; }
    // Whether its own node gets a component of exactly that kind.
    bool Has(const std::type_info& type) const;

private:
    struct Piece {
        const ComponentClass* kind;
        Json values;
        bool on = true;
    };
    // What a copy's components are to be given, once all of it stands.
    using Values = std::vector<std::pair<Component*, const Piece*>>;

    std::unique_ptr<Node> Build(Values& values) const;
    void Give(const Values& values, Node* root) const;
    Node* Copy(Node* parent, const Vec2* position, float rotation) const;

    std::string path, name, tag;
    Layer layer;
    bool active = true, realTime = false;
    Vec2 place, scale{1, 1};
    float turn = 0;
    std::vector<Piece> pieces;
    std::vector<std::shared_ptr<const Template>> children;
    mutable bool checked = false;   // the first copy names all that is wrong in the values
};

// Copies a template by path; none when there is no such template.
Node* Copy(std::string_view path, Node* parent = nullptr);
Node* Copy(std::string_view path, Vec2 position, float rotation = 0, Node* parent = nullptr);

}   // namespace engine
