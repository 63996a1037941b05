#include "platform/scene/node.h"

#include <unordered_map>

#include "platform/base/log.h"
#include "platform/graphics/view.h"
#include "platform/scene/stage.h"
#include "platform/scene/tween.h"

namespace engine {

namespace {

// Removes the first segment from a path and returns it.
std::string_view PopSegment(std::string_view& path) {
    size_t end = std::min(path.find('/'), path.size());
    std::string_view name = path.substr(0, end);
    path.remove_prefix(std::min(end + 1, path.size()));
    return name;
}

}   // namespace

void ReadValue(const Json& from, Node*& value, Reader& reader) {
    value = nullptr;
    std::string_view path = from.AsText();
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
    if (!node) reader.Fault("there is no node \"" + from.AsText() + "\"");
}

Node* Node::Make(std::string name, Node* parent) {
    Node* node = (parent ? parent : Stage::SceneRoot())->Attach(std::unique_ptr<Node>(new Node(std::move(name))));
    node->Refresh();
    return node;
}

// Transform

void Node::BeforeMove() {
    if (!Stage::IsInStep()) {
        movedInStep = 0;
        return;
    }
    uint32_t step = Stage::StepNumber();
    if (movedInStep == step || wokenInStep == step || !live) return;
    movedInStep = step;
    earlierPlace = place;
    earlierTurn = turn;
    Stage::MovedInStep(*this);
}

void Node::Moved() {
    if (stale) return;   // its descendants are already dirty too
    stale = true;
    for (const auto& child : children) child->Moved();
}

void Node::SetPlace(Vec2 value) {
    BeforeMove();
    place = value;
    Moved();
}

void Node::SetTurn(float value) {
    BeforeMove();
    turn = value;
    Moved();
}

void Node::SetScale(Vec2 value) {
    scale = value;
    Moved();
}

const Matrix& Node::World() const {
    if (!stale) return world;
    Matrix local = Matrix::At(place, turn, scale);
    world = parent ? parent->World() * local : local;
    stale = false;
    ++moves;
    return world;
}

float Node::Rotation() const {
    if (!parent || parent->root) return turn;
    Vec2 up = World().up * (scale.y < 0 ? -1.0f : 1.0f);
    return up.SquaredLength() > 1e-12f ? ShortWay(up.Angle() - 90) : turn;
}

Vec2 Node::WorldScale() const {
    const Matrix& matrix = World();
    float sign = Cross(matrix.right, matrix.up) < 0 ? -1.0f : 1.0f;
    return {matrix.right.Length() * sign, matrix.up.Length()};
}

void Node::SetPosition(Vec2 value) { SetPlace(parent && !parent->root ? parent->ToLocal(value) : value); }

void Node::SetRotation(float value) {
    if (!parent || parent->root) return SetTurn(value);
    SetTurn(parent->World().Inverse().Direction(FromAngle(value + 90)).Angle() - 90);
}

// Activation

void Node::SetActive(bool value) {
    if (active == value || root) return;
    active = value;
    Refresh();
}

bool Node::IsRealTime() const {
    for (const Node* node = this; node; node = node->parent) {
        if (node->realTime) return true;
    }
    return false;
}

void Node::Refresh() {
    bool shouldBeActive = root || (active && parent && parent->live);
    if (shouldBeActive == live) return;
    live = shouldBeActive;
    if (live) wokenInStep = Stage::IsInStep() ? Stage::StepNumber() : 0;
    // Callbacks may change the hierarchy or the active state, so re-check after each one.
    for (size_t index = 0; index < components.size() && live == shouldBeActive; ++index) {
        if (!live) components[index]->StopRoutines();
        components[index]->Refresh();
    }
    for (size_t index = 0; index < children.size() && live == shouldBeActive;) {
        Node* child = children[index].get();
        child->Refresh();
        index = index < children.size() && children[index].get() == child ? index + 1 : 0;
    }
}

// Hierarchy

Node* Node::Attach(std::unique_ptr<Node> child) {
    child->parent = this;
    child->stale = false;
    child->Moved();
    return children.emplace_back(std::move(child)).get();
}

std::unique_ptr<Node> Node::Leave() {
    auto& siblings = parent->children;
    auto found = std::find_if(siblings.begin(), siblings.end(), [&](const auto& other) { return other.get() == this; });
    std::unique_ptr<Node> self = std::move(*found);
    siblings.erase(found);
    parent = nullptr;
    return self;
}

void Node::SetParent(Node* value, Keep keep) {
    if (!value) value = Stage::SceneRoot();
    if (value == parent || doomed || value->IsBelow(this)) return;
    Vec2 position = Position(), worldScale = WorldScale();
    float rotation = Rotation();
    View::Departs(*this);
    value->Attach(Leave());
    View::Arrives(*this);
    if (keep == Keep::World) {
        Vec2 parentScale = value->root ? Vec2{1, 1} : value->WorldScale();
        SetScale({parentScale.x != 0 ? worldScale.x / parentScale.x : worldScale.x,
                  parentScale.y != 0 ? worldScale.y / parentScale.y : worldScale.y});
        SetRotation(rotation);
        SetPosition(position);
    }
    movedInStep = 0;
    Refresh();
}

bool Node::IsBelow(const Node* other) const {
    for (const Node* node = this; node; node = node->parent) {
        if (node == other) return true;
    }
    return false;
}

Node* Node::Child(std::string_view path) const {
    const Node* node = this;
    while (node && !path.empty()) {
        std::string_view wanted = PopSegment(path);
        auto found = std::find_if(node->children.begin(), node->children.end(),
                                  [&](const auto& child) { return child->name == wanted && !child->doomed; });
        node = found == node->children.end() ? nullptr : found->get();
    }
    return const_cast<Node*>(node);
}

Node* Node::FindBelow(std::string_view wanted) const {
    for (const auto& child : children) {
        if (child->name == wanted && !child->doomed) return child.get();
    }
    for (const auto& child : children) {
        if (Node* found = child->FindBelow(wanted)) return found;
    }
    return nullptr;
}

Node* Node::FindLive(std::string_view wanted) const {
    for (const auto& child : children) {
        if (!child->live || child->doomed) continue;
        if (child->name == wanted) return child.get();
        if (Node* found = child->FindLive(wanted)) return found;
    }
    return nullptr;
}

void Node::CollectTagged(std::string_view wanted, std::vector<Node*>& found) const {
    for (const auto& child : children) {
        if (!child->live || child->doomed) continue;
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
    if (from < index) std::rotate(at(from), at(from + 1), at(index + 1));
    else std::rotate(at(index), at(from), at(from + 1));
    View::Reordered(*this);
}

// Components

Component& Node::Add(std::unique_ptr<Component> component) {
    Component& added = *components.emplace_back(std::move(component));
    added.node = this;
    if (live) added.Refresh();
    return added;
}

Component& Node::Add(std::string_view className) {
    const ComponentClass* componentClass = ComponentClass::Find(className);
    if (!componentClass) throw std::invalid_argument("unknown component class " + std::string(className));
    return Add(componentClass->make());
}

// Destruction and pooling

void Node::Doom() {
    doomed = true;
    EndUse();
    for (const auto& child : children) child->Doom();
}

void Node::Destroy() {
    if (doomed || root) return;
    Doom();
    Stage::Bury(*this);
}

void Node::KeepAcrossScenes() { SetParent(Stage::KeptRoot()); }

void Node::CreateParts() {
    for (size_t index = 0; index < components.size(); ++index) components[index]->Create();
    for (size_t index = 0; index < children.size(); ++index) {
        if (children[index]->active) children[index]->CreateParts();
    }
}

void Node::BeginUse() {
    for (size_t index = 0; index < components.size(); ++index) {
        if (components[index]->created) components[index]->Taken();
    }
    for (size_t index = 0; index < children.size(); ++index) children[index]->BeginUse();
}

bool Node::IsLed() const {
    return tweenCount > 0 || std::any_of(components.begin(), components.end(),
                                         [](auto& component) { return component->routineCount > 0; });
}

void Node::EndUse() {
    if (tweenCount > 0) Tweens::StopAll(*this);   // first, since tweens are found by their Ref to the node
    EndRefs();
    for (const auto& component : components) {
        component->StopRoutines();
        component->CancelCalls();
        component->EndRefs();
    }
    for (const auto& child : children) child->EndUse();
}

}   // namespace engine
