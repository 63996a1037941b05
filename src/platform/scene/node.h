#pragma once

#include <span>

#include "platform/scene/component.h"

namespace engine {

// A collision layer. See collision/layers.h for which layers collide.
struct Layer {
    uint8_t number = 0;

    Layer() = default;
    Layer(std::string_view name);
    const std::string& Name() const;
    bool operator==(const Layer&) const = default;
};
void ReadValue(const Json& from, Layer& value, Reader& reader);
Json WriteValue(Layer value);

// A scene graph node: a name, a transform, ordered children and components. Positions are in world units and rotations
// in degrees counter-clockwise; scales may be negative.
class Node : public Mortal {
public:
    // Creates an active node as the last child of `parent`, or of the scene root if that is null.
    static Node* Make(std::string name, Node* parent = nullptr);

    std::string name;
    std::string tag;
    Layer layer;
    bool realTime = false;   // animators, tweens and particles in this subtree ignore the time scale

    // Local space, relative to the parent.
    Vec2 Place() const { return place; }
    float Turn() const { return turn; }
    Vec2 Scale() const { return scale; }
    void SetPlace(Vec2 value);
    void SetTurn(float value);
    void SetScale(Vec2 value);
    void SetScale(float value) { SetScale(Vec2{value, value}); }

    // World space.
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
    // Changes whenever the world transform does, including through an ancestor.
    uint32_t MoveCount() const {
        World();
        return moves;
    }

    // IsActive is the node's own flag; IsActiveInHierarchy also requires all ancestors to be active.
    bool IsActive() const { return active; }
    bool IsLive() const { return live; }
    void SetActive(bool value);
    bool IsRealTime() const;

    Node* Parent() const { return parent && !parent->root ? parent : nullptr; }   // null for top-level nodes
    enum class Keep { World, Local };
    void SetParent(Node* value, Keep keep = Keep::World);
    bool IsBelow(const Node* other) const;   // also true for the node itself

    size_t ChildCount() const { return children.size(); }
    Node* Child(size_t index) const { return index < children.size() ? children[index].get() : nullptr; }
    // Finds a child by name or path ("Body/Gun"), active or not.
    Node* Child(std::string_view path) const;
    // Searches direct children first, then each child's subtree in order.
    Node* FindBelow(std::string_view name) const;
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);   // clamped to the last index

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
    // GetInParents and GetInChildren search this node first.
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

    // Destroys the node at the end of the frame. Refs to it and its descendants become null immediately.
    void Destroy();
    bool IsDoomed() const { return doomed; }
    // Makes the node survive scene changes.
    void KeepAcrossScenes();

    // For the pool: calls OnCreate now, even though the node is inactive.
    void CreateParts();
    // Calls OnSpawn on all components in the subtree.
    void BeginUse();
    // Invalidates Refs and stops coroutines, delayed calls and tweens in the subtree.
    void EndUse();
    // Whether a tween or coroutine is running on the node, and so may move it.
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
    void Moved();        // invalidates the cached world matrix
    void BeforeMove();   // in a physics step, saves the previous transform for interpolation
    void Refresh();      // updates `activeInHierarchy` in the subtree
    void Doom();
    Node* FindLive(std::string_view name) const;
    void CollectTagged(std::string_view tag, std::vector<Node*>& found) const;
    Node* Attach(std::unique_ptr<Node> child);
    std::unique_ptr<Node> Leave();   // from its parent

    Node* parent = nullptr;
    std::vector<std::unique_ptr<Node>> children;
    std::vector<std::unique_ptr<Component>> components;

    Vec2 place;
    float turn = 0;
    Vec2 scale{1, 1};
    bool active = true, live = false, doomed = false, root = false;
    int tweenCount = 0;
    int seen = 0;   // visuals in this subtree that are in the camera's view
    mutable bool stale = true;
    mutable uint32_t moves = 0;
    mutable Matrix world;

    // The transform before the latest physics step, for interpolation.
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
    if (node && !value) reader.Fault("\"" + from.AsText() + "\" has no component of the required type");
}
template <class Type>
    requires std::is_base_of_v<Component, Type>
Json WriteValue(Type*) {
    return {};
}
template <class Type>
    requires std::is_base_of_v<Component, Type>
struct Description<Type*> {
    static std::string Text() { return "node path (component reference)"; }
};

}   // namespace engine
