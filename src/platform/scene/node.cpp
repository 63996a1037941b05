/*
 * Implements the scene graph, in which a node owns its children and components, caches a world
 * matrix and tracks whether it is active in the hierarchy. Transform changes mark the subtree
 * dirty, and WorldMatrix rebuilds matrices on demand, parents first. Changes of active flag or
 * parent end in UpdateActiveState, which walks down the tree and runs callbacks that may alter it
 * on the way. Destroy resets and flags a subtree at once but leaves the removal to Scene, so
 * lookups by name or tag skip flagged nodes.
 */
#include "platform/scene/node.h"

#include <unordered_map>

#include "platform/base/log.h"
#include "platform/graphics/renderer.h"
#include "platform/scene/scene.h"
#include "platform/scene/tween.h"

namespace engine {

namespace {

// Removes the first segment from a path and returns it.
std::string_view PopSegment(std::string_view& path) {
    // "Body/Gun" gives end 4, returns "Body" and leaves "Gun". For the last segment find returns
    // npos, and both min calls keep the offsets within the path.
    size_t end = std::min(path.find('/'), path.size());
    std::string_view name = path.substr(0, end);
    path.remove_prefix(std::min(end + 1, path.size()));
    return name;
}

}   // namespace

// Resolves a path relative to the node that owns the value being read, or to the prefab's
// reader.root if it starts with a slash. "../Gun" goes to the parent, then to its child Gun. An
// empty path gives null without an error, while a step that finds nothing ends the walk and
// reports one.
void ReadValue(const Json& from, Node*& value, Reader& reader) {
    value = nullptr;
    std::string_view path = from.AsString();
    if (path.empty() || !reader.owner) return;
    Node* node = reader.owner->GetNode();
    if (path.front() == '/') {
        node = reader.root;
        path.remove_prefix(1);
    }
    while (node && !path.empty()) {
        std::string_view name = PopSegment(path);
        if (name == "..") node = node->Parent();
        else if (name != ".") node = node->Child(name);
    }
    value = node;
    if (!node) reader.Error("there is no node \"" + from.AsString() + "\"");
}

Node* Node::Create(std::string name, Node* parent) {
    Node* node = (parent ? parent : Scene::SceneRoot())->Attach(std::unique_ptr<Node>(new Node(std::move(name))));
    node->UpdateActiveState();
    return node;
}

// Transform

void Node::BeforeMove() {
    // Moves outside a physics step clear the mark, where 0 stands for no step.
    if (!Scene::IsInStep()) {
        movedInStep = 0;
        return;
    }
    uint32_t step = Scene::StepNumber();
    // Only the first move in a step saves the transform, or a second one would overwrite the
    // starting point. A node activated in this step has no earlier position worth blending from.
    if (movedInStep == step || activatedInStep == step || !activeInHierarchy) return;
    movedInStep = step;
    previousPosition = localPosition;
    previousRotation = localRotation;
    Scene::MovedInStep(*this);
}

void Node::MarkDirty() {
    if (dirty) return;   // its descendants are already dirty too
    dirty = true;
    for (const auto& child : children) child->MarkDirty();
}

void Node::SetLocalPosition(Vec2 value) {
    BeforeMove();
    localPosition = value;
    MarkDirty();
}

void Node::SetLocalRotation(float value) {
    BeforeMove();
    localRotation = value;
    MarkDirty();
}

void Node::SetLocalScale(Vec2 value) {
    localScale = value;
    MarkDirty();
}

const Matrix& Node::WorldMatrix() const {
    if (!dirty) return world;
    Matrix local = Matrix::FromTransform(localPosition, localRotation, localScale);
    // Asking the parent first also cleans the ancestors, so a clean node never sits below a dirty
    // one. MarkDirty relies on that when it stops early.
    world = parent ? parent->WorldMatrix() * local : local;
    dirty = false;
    return world;
}

float Node::WorldRotation() const {
    if (!parent || parent->isRoot) return localRotation;
    // A negative y scale turns the up axis around, so it is flipped back before its angle is
    // taken. Up points at 90 degrees when the rotation is 0, hence the subtraction.
    Vec2 up = WorldMatrix().up * (localScale.y < 0 ? -1.0f : 1.0f);
    // A scale of zero leaves no direction to measure, so the local rotation is used.
    return up.SquaredLength() > 1e-12f ? WrapAngle(up.Angle() - 90) : localRotation;
}

Vec2 Node::WorldScale() const {
    const Matrix& matrix = WorldMatrix();
    // A mirrored matrix gets its sign on x: an unrotated scale of (2, -3) is reported as (-2, 3).
    float sign = Cross(matrix.right, matrix.up) < 0 ? -1.0f : 1.0f;
    return {matrix.right.Length() * sign, matrix.up.Length()};
}

void Node::SetWorldPosition(Vec2 value) {
    SetLocalPosition(parent && !parent->isRoot ? parent->ToLocal(value) : value);
}

void Node::SetWorldRotation(float value) {
    if (!parent || parent->isRoot) return SetLocalRotation(value);
    // Converts the wanted up direction into the parent's space. With an unscaled parent at 30
    // degrees and a value of 90, up goes from 180 to 150, which gives a local rotation of 60.
    SetLocalRotation(parent->WorldMatrix().Inverse().TransformVector(FromAngle(value + 90)).Angle() - 90);
}

// Activation

void Node::SetActive(bool value) {
    // A node waiting for destruction can still be switched off, but not on again.
    if (active == value || isRoot || (value && pendingDestroy)) return;
    active = value;
    UpdateActiveState();
}

bool Node::IsRealTime() const {
    for (const Node* node = this; node; node = node->parent) {
        if (node->realTime) return true;
    }
    return false;
}

// Sets the node's own state first, then its components, then its children, so callbacks below
// already see the ancestors' new state. An unchanged state returns at once, which makes repeated
// calls cheap.
void Node::UpdateActiveState() {
    bool shouldBeActive = isRoot || (active && parent && parent->activeInHierarchy);
    if (shouldBeActive == activeInHierarchy) return;
    activeInHierarchy = shouldBeActive;
    if (activeInHierarchy) activatedInStep = Scene::IsInStep() ? Scene::StepNumber() : 0;
    // Callbacks may change the hierarchy or the active state, so re-check after each one.
    for (size_t index = 0; index < components.size() && activeInHierarchy == shouldBeActive; ++index) {
        if (!activeInHierarchy) components[index]->StopCoroutines();
        components[index]->UpdateActiveState();
    }
    for (size_t index = 0; index < children.size() && activeInHierarchy == shouldBeActive;) {
        Node* child = children[index].get();
        child->UpdateActiveState();
        // If the callback moved or removed the child, the scan restarts at 0. Children that are
        // already up to date return immediately, so the restart does not notify them twice.
        index = index < children.size() && children[index].get() == child ? index + 1 : 0;
    }
}

void Node::CompleteActivation() {
    if (activeInHierarchy || !active || !parent) return;
    // Parents come first, because UpdateActiveState activates a node only below an active parent.
    parent->CompleteActivation();
    UpdateActiveState();
}

// Hierarchy

Node* Node::Attach(std::unique_ptr<Node> child) {
    child->parent = this;
    // Cleared first because MarkDirty stops at a dirty node and would not reach the descendants.
    child->dirty = false;
    child->MarkDirty();
    return children.emplace_back(std::move(child)).get();
}

// Hands ownership to the caller and needs a parent to detach from. The active state is left as it
// was, so the caller must update it after attaching the node again.
std::unique_ptr<Node> Node::Detach() {
    auto& siblings = parent->children;
    auto found = std::find_if(siblings.begin(), siblings.end(), [&](const auto& other) { return other.get() == this; });
    std::unique_ptr<Node> self = std::move(*found);
    siblings.erase(found);
    parent = nullptr;
    return self;
}

void Node::SetParent(Node* value, Keep keep) {
    if (!value) value = Scene::SceneRoot();
    // Refusing a descendant, or the node itself, as the new parent prevents a cycle.
    if (value == parent || pendingDestroy || value->IsDescendantOf(this)) return;
    // Read before the move, since Attach invalidates the matrices and the old parent is gone by
    // then.
    Vec2 position = WorldPosition(), worldScale = WorldScale();
    float rotation = WorldRotation();
    Renderer::OnDetach(*this);
    value->Attach(Detach());
    Renderer::OnAttach(*this);
    if (keep == Keep::World) {
        Vec2 parentScale = value->isRoot ? Vec2{1, 1} : value->WorldScale();
        // A parent scale of zero cannot be divided out, so the world scale is used as it is.
        SetLocalScale({parentScale.x != 0 ? worldScale.x / parentScale.x : worldScale.x,
                       parentScale.y != 0 ? worldScale.y / parentScale.y : worldScale.y});
        SetWorldRotation(rotation);
        SetWorldPosition(position);
    }
    // The saved transform is relative to the old parent. This comes after the setters above, which
    // may set the mark again.
    movedInStep = 0;
    UpdateActiveState();
}

bool Node::IsDescendantOf(const Node* other) const {
    for (const Node* node = this; node; node = node->parent) {
        if (node == other) return true;
    }
    return false;
}

Node* Node::Child(std::string_view path) const {
    const Node* node = this;
    while (node && !path.empty()) {
        std::string_view wanted = PopSegment(path);
        // Skipping nodes pending destruction lets a replacement with the same name be found in the
        // same frame.
        auto found = std::find_if(node->children.begin(), node->children.end(),
                                  [&](const auto& child) { return child->name == wanted && !child->pendingDestroy; });
        node = found == node->children.end() ? nullptr : found->get();
    }
    return const_cast<Node*>(node);
}

Node* Node::FindDescendant(std::string_view wanted) const {
    for (const auto& child : children) {
        if (child->name == wanted && !child->pendingDestroy) return child.get();
    }
    for (const auto& child : children) {
        if (Node* found = child->FindDescendant(wanted)) return found;
    }
    return nullptr;
}

// Searches depth first, unlike FindDescendant: a match deep inside the first child wins over a
// direct child further on. An inactive node hides its whole subtree.
Node* Node::FindActive(std::string_view wanted) const {
    for (const auto& child : children) {
        if (!child->activeInHierarchy || child->pendingDestroy) continue;
        if (child->name == wanted) return child.get();
        if (Node* found = child->FindActive(wanted)) return found;
    }
    return nullptr;
}

// Appends to `found` without clearing it, and goes on searching below a match.
void Node::CollectTagged(std::string_view wanted, std::vector<Node*>& found) const {
    for (const auto& child : children) {
        if (!child->activeInHierarchy || child->pendingDestroy) continue;
        if (child->tag == wanted) found.push_back(child.get());
        child->CollectTagged(wanted, found);
    }
}

size_t Node::SiblingIndex() const {
    if (!parent) return 0;
    for (size_t index = 0; index < parent->children.size(); ++index) {
        if (parent->children[index].get() == this) return index;
    }
    return 0;
}

void Node::SetSiblingIndex(size_t index) {
    if (!parent) return;
    auto& siblings = parent->children;
    size_t from = SiblingIndex();
    index = std::min(index, siblings.size() - 1);
    auto begin = siblings.begin();
    auto at = [&](size_t offset) { return begin + static_cast<ptrdiff_t>(offset); };
    // Rotating shifts the nodes in between by one and keeps their order: moving B to index 3 in A
    // B C D gives A C D B.
    if (from < index) std::rotate(at(from), at(from + 1), at(index + 1));
    else std::rotate(at(index), at(from), at(from + 1));
    Renderer::OnReorder(*this);
}

// Components

Component& Node::Add(std::unique_ptr<Component> component) {
    Component& added = *components.emplace_back(std::move(component));
    // Set before activation, so that callbacks can reach the node. On an inactive node the
    // component waits until the node is activated.
    added.node = this;
    ++componentVersion;
    if (activeInHierarchy) added.UpdateActiveState();
    return added;
}

Component& Node::Add(std::string_view className) {
    const ComponentClass* componentClass = ComponentClass::Find(className);
    if (!componentClass) throw std::invalid_argument("unknown component class " + std::string(className));
    return Add(componentClass->create());
}

// The component must belong to this node. Ownership passes to the caller.
std::unique_ptr<Component> Node::Remove(Component& component) {
    auto found = std::find_if(components.begin(), components.end(), [&](auto& own) { return own.get() == &component; });
    std::unique_ptr<Component> removed = std::move(*found);
    components.erase(found);
    ++componentVersion;
    return removed;
}

// Destruction and pooling

void Node::MarkPendingDestroy() {
    pendingDestroy = true;
    ResetForPool();
    for (const auto& child : children) child->MarkPendingDestroy();
}

void Node::Destroy() {
    // MarkPendingDestroy flags descendants too, so destroying one of them afterwards queues
    // nothing more.
    if (pendingDestroy || isRoot) return;
    MarkPendingDestroy();
    Scene::QueueDestroy(*this);
}

void Node::KeepAcrossScenes() { SetParent(Scene::PersistentRoot()); }

void Node::CreateComponents() {
    for (size_t index = 0; index < components.size(); ++index) components[index]->Create();
    for (size_t index = 0; index < children.size(); ++index) {
        // Inactive children are passed over together with their subtrees.
        if (children[index]->active) children[index]->CreateComponents();
    }
}

void Node::NotifySpawn() {
    for (size_t index = 0; index < components.size(); ++index) {
        // Leaves out components that CreateComponents passed over, since this walk also enters
        // inactive children.
        if (components[index]->created) components[index]->OnSpawn();
    }
    for (size_t index = 0; index < children.size(); ++index) children[index]->NotifySpawn();
}

bool Node::IsAnimated() const {
    return tweenCount > 0 || std::any_of(components.begin(), components.end(),
                                         [](auto& component) { return component->coroutineCount > 0; });
}

void Node::ResetForPool() {
    if (tweenCount > 0) Tweens::StopAll(*this);   // first, since tweens are found by their Ref to the node
    InvalidateRefs();
    for (const auto& component : components) {
        component->StopCoroutines();
        // CancelCalls matches entries through their Refs, so it must run before those are
        // invalidated.
        component->CancelCalls();
        component->InvalidateRefs();
    }
    for (const auto& child : children) child->ResetForPool();
}

}   // namespace engine
