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
class Node : public Object {
public:
    // Creates an active node as the last child of `parent`, or of the scene root if that is null.
    static Node* Create(std::string name, Node* parent = nullptr);

    std::string name;
    std::string tag;
    Layer layer;
    bool realTime = false;   // animators, tweens and particles in this subtree ignore the time scale

    // Local space, relative to the parent.
    Vec2 LocalPosition() const { return localPosition; }
    float LocalRotation() const { return localRotation; }
    Vec2 LocalScale() const { return localScale; }
    void SetLocalPosition(Vec2 value);
    void SetLocalRotation(float value);
    void SetLocalScale(Vec2 value);
    void SetLocalScale(float value) { SetLocalScale(Vec2{value, value}); }

    // World space.
    Vec2 WorldPosition() const { return WorldMatrix().origin; }
    float WorldRotation() const;
    Vec2 WorldScale() const;
    void SetWorldPosition(Vec2 value);
    void SetWorldRotation(float value);
    const Matrix& WorldMatrix() const;
    Vec2 ToWorld(Vec2 point) const { return WorldMatrix() * point; }
    Vec2 ToLocal(Vec2 point) const { return WorldMatrix().Inverse() * point; }
    Vec2 Up() const { return WorldMatrix().up.Normalized(); }
    Vec2 Right() const { return WorldMatrix().right.Normalized(); }

    // IsActive is the node's own flag; IsActiveInHierarchy also requires all ancestors to be active.
    bool IsActive() const { return active; }
    bool IsActiveInHierarchy() const { return activeInHierarchy; }
    void SetActive(bool value);
    bool IsRealTime() const;

    Node* Parent() const { return parent && !parent->isRoot ? parent : nullptr; }   // null for top-level nodes
    enum class Keep { World, Local };
    void SetParent(Node* value, Keep keep = Keep::World);
    bool IsDescendantOf(const Node* other) const;   // also true for the node itself

    size_t ChildCount() const { return children.size(); }
    Node* Child(size_t index) const { return index < children.size() ? children[index].get() : nullptr; }
    // Finds a child by name or path ("Body/Gun"), active or not.
    Node* Child(std::string_view path) const;
    // Searches direct children first, then each child's subtree in order.
    Node* FindDescendant(std::string_view name) const;
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);   // clamped to the last index

    Component& Add(std::string_view className);
    Component& Add(std::unique_ptr<Component> component);
    template <class Type>
    Type* Add() {
        static_assert(declaresProperties<Type>, "a component must end with PROPERTIES(Base), or it is never updated");
        return static_cast<Type*>(&Add(std::make_unique<Type>()));
    }

    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
    // Changes whenever a component is added or removed.
    uint32_t ComponentVersion() const { return componentVersion; }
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
    Type* GetInParents() const {
        for (const Node* node = this; node; node = node->Parent()) {
            if (Type* found = node->Get<Type>()) return found;
        }
        return nullptr;
    }
    enum class Filter { Active, All };
    template <class Type>
    Type* GetInChildren(Filter which = Filter::All) const {
        if (which == Filter::Active && !activeInHierarchy) return nullptr;
        if (Type* found = Get<Type>()) return found;
        for (const auto& child : children) {
            if (Type* found = child->GetInChildren<Type>(which)) return found;
        }
        return nullptr;
    }
    template <class Type>
    std::vector<Type*> GetAllInChildren(Filter which = Filter::All) const {
        std::vector<Type*> found;
        Collect(found, which);
        return found;
    }

    // Destroys the node at the end of the frame. Refs to it and its descendants become null immediately.
    void Destroy();
    bool IsPendingDestroy() const { return pendingDestroy; }
    // Makes the node survive scene changes.
    void KeepAcrossScenes();

    // For the pool: calls OnCreate now, even though the node is inactive.
    void CreateComponents();
    // Calls OnSpawn on all components in the subtree.
    void NotifySpawn();
    // Invalidates Refs and stops coroutines, delayed calls and tweens in the subtree.
    void ResetForPool();
    // Whether a tween or coroutine is running on the node, and so may move it.
    bool IsAnimated() const;

private:
    friend class Component;
    friend class Coroutines;
    friend class Prefab;
    friend class Scene;
    friend class Tweens;
    friend class Renderer;

    explicit Node(std::string name) : name(std::move(name)) {}
    template <class Type>
    void Collect(std::vector<Type*>& found, Filter which) const {
        if (which == Filter::Active && !activeInHierarchy) return;
        for (const auto& component : components) {
            if (auto* match = dynamic_cast<Type*>(component.get())) found.push_back(match);
        }
        for (const auto& child : children) child->Collect(found, which);
    }
    void MarkDirty();           // invalidates the cached world matrix
    void BeforeMove();          // in a physics step, saves the previous transform for interpolation
    void UpdateActiveState();   // updates `activeInHierarchy` in the subtree
    // Activation runs top-down. Activates this node now if it is only waiting for its turn.
    void CompleteActivation();
    void MarkPendingDestroy();
    Node* FindActive(std::string_view name) const;
    void CollectTagged(std::string_view tag, std::vector<Node*>& found) const;
    Node* Attach(std::unique_ptr<Node> child);
    std::unique_ptr<Node> Detach();   // from its parent
    std::unique_ptr<Component> Remove(Component& component);

    Node* parent = nullptr;
    std::vector<std::unique_ptr<Node>> children;
    std::vector<std::unique_ptr<Component>> components;
    uint32_t componentVersion = 0;

    Vec2 localPosition;
    float localRotation = 0;
    Vec2 localScale{1, 1};
    bool active = true, activeInHierarchy = false, pendingDestroy = false, isRoot = false;
    int tweenCount = 0;
    int visibleCount = 0;   // visuals in this subtree that are in the camera's view
    mutable bool dirty = true;
    mutable Matrix world;

    // The transform before the latest physics step, for interpolation.
    Vec2 previousPosition;
    float previousRotation = 0;
    uint32_t movedInStep = 0, activatedInStep = 0;
};

template <class Type>
    requires std::is_base_of_v<Component, Type>
void ReadValue(const Json& from, Type*& value, Reader& reader) {
    Node* node = nullptr;
    ReadValue(from, node, reader);
    value = node ? node->Get<Type>() : nullptr;
    if (node && !value) reader.Error("\"" + from.AsString() + "\" has no component of the required type");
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
