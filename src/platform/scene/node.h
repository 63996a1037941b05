#pragma once

#include <span>

#include "platform/scene/component.h"

namespace engine {

// What meets what is told by the layers' table; see contact/layers.h.
struct Layer {
    uint8_t number = 0;

    Layer() = default;
    Layer(std::string_view name);
    const std::string& Name() const;
    bool operator==(const Layer&) const = default;
};
void ReadValue(const Json& from, Layer& value, Reader& reader);
Json WriteValue(Layer value);

// A thing in a scene: a name, a place, an order among its siblings, and components that make it act.
// Places are in units, turns in degrees counter-clockwise, scales may be negative.
class Node : public Mortal {
public:
    // A new, active node in the scene, at the end of its parent's children. None as parent: the scene itself.
    static Node* Make(std::string name, Node* parent = nullptr);

    std::string name;
    std::string tag;
    Layer layer;
    bool realTime = false;   // animators, tweens and particles of it and below it go on while the game stands still

    // Within its parent.
    Vec2 Place() const { return place; }
    float Turn() const { return turn; }
    Vec2 Scale() const { return scale; }
    void SetPlace(Vec2 value);
    void SetTurn(float value);
    void SetScale(Vec2 value);
    void SetScale(float value) { SetScale(Vec2{value, value}); }

    // In the world.
    Vec2 Position() const { return World().origin; }
    float Rotation() const;
    Vec2 WorldScale() const;
    void SetPosition(Vec2 value);
    void SetRotation(float value);
    const Matrix& World() const;
    Vec2 ToWorld(Vec2 point) const { return World() * point; }
    Vec2 ToLocal(Vec2 point) const { return World().Inverse() * point; }
    Vec2 Up() const { return World().up.Normalized(); }
    Vec2 Right() const { return World().right.Normalized(); }
    // Changes whenever the node has moved in the world, by itself or with a parent.
    uint32_t MoveCount() const {
        World();
        return moves;
    }

    // Its own switch, and whether those of all parents are on too.
    bool IsActive() const { return active; }
    bool IsLive() const { return live; }
    void SetActive(bool value);
    bool IsRealTime() const;

    Node* Parent() const { return parent && !parent->root ? parent : nullptr; }   // none at the top of the scene
    enum class Keep { World, Local };
    void SetParent(Node* value, Keep keep = Keep::World);
    bool IsBelow(const Node* other) const;   // or the same

    size_t ChildCount() const { return children.size(); }
    Node* Child(size_t index) const { return index < children.size() ? children[index].get() : nullptr; }
    // By name or path: "Body/Gun"; active or not.
    Node* Child(std::string_view path) const;
    // Anywhere below, nearest first in the order of the tree.
    Node* FindBelow(std::string_view name) const;
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);   // beyond the end: last

    Component& Add(std::string_view className);
    Component& Add(std::unique_ptr<Component> component);
    template <class Type>
    Type* Add() {
        return static_cast<Type*>(&Add(std::make_unique<Type>()));
    }

    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
    template <class Type>
    Type* Get() const {
        for (const auto& component : components) {
            if (auto* found = dynamic_cast<Type*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class Type>
    Type* GetOrAdd() {
        Type* found = Get<Type>();
        return found ? found : Add<Type>();
    }
    // On this node or the nearest one above or below that has one.
    template <class Type>
    Type* GetAbove() const {
        for (const Node* node = this; node; node = node->Parent()) {
            if (Type* found = node->Get<Type>()) return found;
        }
        return nullptr;
    }
    enum class Which { Active, All };
    template <class Type>
    Type* GetBelow(Which which = Which::All) const {
        if (which == Which::Active && !live) return nullptr;
        if (Type* found = Get<Type>()) return found;
        for (const auto& child : children) {
            if (Type* found = child->GetBelow<Type>(which)) return found;
        }
        return nullptr;
    }
    template <class Type>
    std::vector<Type*> AllBelow(Which which = Which::All) const {
        std::vector<Type*> found;
        Collect(found, which);
        return found;
    }

    // At the end of the frame; every Ref to it and to all below it reads as none at once.
    void Destroy();
    bool IsDoomed() const { return doomed; }
    // Not destroyed when the scene changes.
    void KeepAcrossScenes();

    // For the pool. Calls Created now, though the node is off.
    void CreateParts();
    // Tells all components that they are taken.
    void BeginUse();
    // Ends what still runs on it and below it: Refs, routines, delayed calls, tweens.
    void EndUse();
    // A tween or a routine runs on it, which may lead it somewhere.
    bool IsLed() const;

private:
    friend class Component;
    friend class Template;
    friend class Stage;
    friend class Tweens;
    friend class View;

    explicit Node(std::string name) : name(std::move(name)) {}
    template <class Type>
    void Collect(std::vector<Type*>& found, Which which) const {
        if (which == Which::Active && !live) return;
        for (const auto& component : components) {
            if (auto* match = dynamic_cast<Type*>(component.get())) found.push_back(match);
        }
        for (const auto& child : children) child->Collect(found, which);
    }
    void Moved();        // its place in the world has to be worked out anew
    void BeforeMove();   // remembers where it was, when a physics step moves it
    void Refresh();      // brings `live` up to date, here and below
    void Doom();
    Node* FindLive(std::string_view name) const;
    void CollectTagged(std::string_view tag, std::vector<Node*>& found) const;
    Node* Attach(std::unique_ptr<Node> child);
    std::unique_ptr<Node> Leave();   // its parent

    Node* parent = nullptr;
    std::vector<std::unique_ptr<Node>> children;
    std::vector<std::unique_ptr<Component>> components;

    Vec2 place;
    float turn = 0;
    Vec2 scale{1, 1};
    bool active = true, live = false, doomed = false, root = false;
    int tweenCount = 0;
    int seen = 0;   // how many visuals in the camera's view it has, with all below it
    mutable bool stale = true;
    mutable uint32_t moves = 0;
    mutable Matrix world;

    // Where it was before the newest physics step moved it.
    Vec2 earlierPlace;
    float earlierTurn = 0;
    uint32_t movedInStep = 0, wokenInStep = 0;
};

template <class Type>
    requires std::is_base_of_v<Component, Type>
void ReadValue(const Json& from, Type*& value, Reader& reader) {
    Node* node = nullptr;
    ReadValue(from, node, reader);
    value = node ? node->Get<Type>() : nullptr;
    if (node && !value) reader.Fault("\"" + from.AsText() + "\" has no component of that kind");
}
template <class Type>
    requires std::is_base_of_v<Component, Type>
Json WriteValue(Type*) {
    return {};
}
template <class Type>
    requires std::is_base_of_v<Component, Type>
struct Description<Type*> {
    static std::string Text() { return "path of a node with such a component"; }
};

}   // namespace engine
