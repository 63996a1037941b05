/*
 * Turns prefab files into node trees in stages, with a cache for the merged JSON and another for
 * the prefabs read from it, both keyed by case-folded path. Resolve replaces each "from" by the
 * base that it names and merges the overrides over it. Read turns the result into a Prefab with
 * typed fields and children. Instantiation builds all nodes and components, then applies their
 * properties, and activates an attached instance last. The first instance also serves to validate
 * the content.
 */
#include "platform/scene/prefab.h"

#include <unordered_map>

#include "platform/base/log.h"
#include "platform/graphics/regions.h"
#include "platform/io/resources.h"
#include "platform/scene/instantiate_hook.h"
#include "platform/scene/scene.h"

namespace engine {

namespace {

// Without a slash, rfind returns npos, and npos + 1 wraps to 0, so the whole path is the name.
std::string BaseName(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

bool IsComponent(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

Fields PropertiesOf(Component& component) {
    return {[](void* owner, FieldVisitor& visitor) { static_cast<Component*>(owner)->VisitProperties(visitor); },
            &component};
}

// Returns a file's JSON, merged over the prefab named by its "from" key. A broken file is reported once and yields
// null.
const Json& LoadTree(const std::string& path);

void MergeChildren(Json& base, const Json& changes);

void MergeFields(Json& component, const Json& changes) {
    for (size_t index = 0; index < changes.Size(); ++index) component.Set(changes.Key(index), changes[index]);
}

// Applies overrides to a node: plain keys are replaced, components are merged field by field, and null removes a
// component.
void MergeNode(Json& base, const Json& changes) {
    // "children" is merged only if the base has some, and a component only if the base has it too;
    // otherwise the last branch copies the value whole. "from" is never copied, so it has no
    // effect in an override of an existing child.
    for (size_t index = 0; index < changes.Size(); ++index) {
        const std::string& key = changes.Key(index);
        const Json& change = changes[index];
        const Json* existing = base.Find(key);
        if (key == "children" && existing) MergeChildren(const_cast<Json&>(*existing), change);
        else if (IsComponent(key) && change.IsNull()) base.Remove(key);
        else if (IsComponent(key) && existing && change.IsObject()) MergeFields(const_cast<Json&>(*existing), change);
        else if (key != "from") base.Set(key, change);
    }
}

// Children are matched by name, deeper descendants by path: "Frame/Title".
void MergeChildren(Json& base, const Json& changes) {
    for (const Json& change : changes.Items()) {
        const std::string& path = change["name"].AsString();
        size_t slash = path.find('/');
        std::string name = path.substr(0, slash);
        // An unnamed child matches nothing, so it is added as a new one.
        auto match = std::find_if(base.Items().begin(), base.Items().end(),
                                  [&](const Json& child) { return !name.empty() && child["name"].AsString() == name; });
        if (slash == std::string::npos) {
            if (match == base.Items().end()) base.Add(change);
            else MergeNode(*match, change);
            continue;
        }
        // Only the last part of a path may be new. In "Frame/Title", a missing "Title" is added to
        // "Frame", but a missing "Frame" is an error.
        if (match == base.Items().end()) throw DataError("cannot override " + path + ": no child named " + name);
        Json nested = change;
        // Each level strips one name. "Frame/Title/Icon" becomes "Title/Icon" in the children of
        // "Frame", then "Icon" in those of "Title".
        nested.Set("name", path.substr(slash + 1));
        if (!match->Has("children")) match->Set("children", Json::MakeArray());
        Json list = Json::MakeArray();
        list.Add(std::move(nested));
        MergeChildren(const_cast<Json&>((*match)["children"]), list);
    }
}

Json Resolve(Json node) {
    if (!node.IsObject()) throw DataError("a node should be an object");
    if (const Json* from = node.Find("from")) {
        // This is a copy, because the cached tree must stay as it is for other prefabs with the
        // same base.
        Json tree = LoadTree(from->AsString());
        if (!tree.IsObject()) {
            LogError("base prefab \"" + from->AsString() + "\" not found");
            tree = Json::MakeObject();
        }
        // Being abstract is not inherited. A derived prefab would otherwise skip validation.
        tree.Remove("abstract");
        MergeNode(tree, node);
        node = std::move(tree);
    }
    // Runs backwards so that removing an entry doesn't shift those still to be visited. Null
    // components can remain where there was no base to remove them from. Children are resolved
    // after the merge, so one that an override added may have a "from" of its own.
    for (size_t index = node.Size(); index-- > 0;) {
        const std::string key = node.Key(index);
        if (IsComponent(key) && node[index].IsNull()) node.Remove(key);
        if (key != "children") continue;
        for (Json& child : node.Items()[index].Items()) child = Resolve(std::move(child));
    }
    return node;
}

// The root node is named after the file by default, not after its base prefab.
Json ResolveFile(const std::filesystem::path& file, const std::string& path) {
    // Resolve gets a copy, so the check below sees only what the file itself says, without a name
    // that came from its base.
    Json node = Json::Load(file.string()), tree = Resolve(node);
    if (!node.Has("name")) tree.Set("name", BaseName(path));
    return tree;
}

std::unordered_map<std::string, Json>& Trees() {
    static std::unordered_map<std::string, Json> trees;
    return trees;
}

std::unordered_map<std::string, std::shared_ptr<const Prefab>>& Loaded() {
    static std::unordered_map<std::string, std::shared_ptr<const Prefab>> prefabs;
    return prefabs;
}

const Json& LoadTree(const std::string& path) {
    std::string folded = FoldCase(path);
    // The empty object is stored before the file is read. If a chain of "from" keys leads back to
    // this path, it gets that object instead of recursing forever.
    auto [found, isNew] = Trees().try_emplace(folded, Json::MakeObject());
    if (!isNew) return found->second;
    std::filesystem::path file = FindResource(path + ".json");
    if (file.empty()) {
        LogError("prefab not found: " + path);
        return found->second = Json();
    }
    try {
        Json tree = ResolveFile(file, path);
        // Looked up again by key, since loading the bases may have added entries, and a rehash
        // invalidates iterators.
        return Trees()[folded] = std::move(tree);
    } catch (const DataError& error) {
        LogError(error.what());
        return Trees()[folded] = Json();
    }
}

// Generates a sprite child for each part of the node's drawing, then merges the prefab's own children over them by
// name.
Json ChildrenOfDrawing(const Json& node) {
    Json children = Json::MakeArray();
    const std::string& name = node["drawing"].AsString();
    for (const AtlasRegion* part : FindParts(name)) {
        Json& child = children.Add(Json::MakeObject());
        // Drops the drawing's name and the separator: "Enemies/Worker1/body" in the drawing
        // "Enemies/Worker1" gives a child named "body", which is the name that overrides use.
        child.Set("name", part->name.substr(name.size() + 1));
        child.Set("at", WriteValue(part->offset));
        child.Set("active", !part->hidden);
        Json sprite = Json::MakeObject();
        sprite.Set("picture", part->name);
        child.Set("Sprite", std::move(sprite));
    }
    MergeChildren(children, node["children"]);
    return children;
}

}   // namespace

// LoadTree looks here before it looks for a file, which is how an added prefab takes the place of
// one on disk. Add it before the first Load of its path, whose result is kept in the other cache.
void Prefab::Add(std::string_view path, const Json& from) { Trees()[FoldCase(path)] = Resolve(from); }

void Prefab::ClearCache() {
    Trees().clear();
    Loaded().clear();
}

const Prefab* Prefab::Load(std::string_view path) {
    auto [found, isNew] = Loaded().try_emplace(FoldCase(path));
    // A failed load leaves a null entry, so later calls return null without trying again until
    // ClearCache.
    if (isNew) {
        const Json& tree = LoadTree(std::string(path));
        if (tree.IsObject()) found->second = Read(tree, std::string(path));
    }
    return found->second.get();
}

Json Prefab::ResolveBases(const Json& from) { return Resolve(from); }

bool Prefab::Exists(std::string_view path) {
    auto loaded = Trees().find(FoldCase(path));
    // A tree that failed to load is null and doesn't count. The answer then depends on whether
    // there is a file, even a malformed one.
    if (loaded != Trees().end() && loaded->second.IsObject()) return true;
    return !FindResource(std::string(path) + ".json").empty();
}

std::shared_ptr<const Prefab> Prefab::ReadFile(const std::string& path) {
    // Only this file is read afresh; its bases still come through the cache in LoadTree.
    return Read(ResolveFile(FindResource(path + ".json"), path), path);
}

std::shared_ptr<const Prefab> Prefab::Read(const Json& from, const std::string& path) {
    auto prefab = std::make_shared<Prefab>();
    prefab->path = path;
    prefab->name = from.Has("name") ? from["name"].AsString() : BaseName(path);
    Reader reader(path, Reader::Unknown::Error);
    for (size_t index = 0; index < from.Size(); ++index) {
        const std::string& key = from.Key(index);
        const Json& value = from[index];
        Reader::Scope scope(reader, key);
        if (IsComponent(key)) {
            // A suffix allows several components of one class on a node: "Gun#2".
            const ComponentClass* componentClass = ComponentClass::Find(key.substr(0, key.find('#')));
            if (!componentClass) {
                reader.Error("there is no such component");
                // An unknown component is left out and reading goes on, so that one pass can
                // report several errors.
                continue;
            }
            ComponentData& entry = prefab->components.emplace_back(ComponentData{componentClass, value});
            entry.enabled = value["on"].AsBool(true);
            // "on" belongs to the node format and is not a property of the component, so it must
            // go before ApplyProperties reports unknown keys.
            entry.properties.Remove("on");
        } else if (key == "tag") ReadValue(value, prefab->tag, reader);
        else if (key == "layer") ReadValue(value, prefab->layer, reader);
        else if (key == "active") ReadValue(value, prefab->active, reader);
        else if (key == "realTime") ReadValue(value, prefab->realTime, reader);
        else if (key == "abstract") ReadValue(value, prefab->isAbstract, reader);
        else if (key == "at") ReadValue(value, prefab->localPosition, reader);
        else if (key == "turn") ReadValue(value, prefab->localRotation, reader);
        else if (key == "scale") ReadValue(value, prefab->localScale, reader);
        else if (key == "drawing") {
            // This only checks the drawing. Its sprites are generated below, once all the keys
            // have been read.
            if (FindParts(value.AsString()).empty()) reader.Error("there is no such drawing, or it has no parts");
        } else if (key == "name") {
            // Merging strips the path from a name, so a slash that is still there means that no
            // base or drawing took the override.
            if (prefab->name.find('/') != std::string::npos) reader.Error("there is no such node to override");
        } else if (key == "inside") {   // for the content test: the component that code puts above the instances
            if (!ComponentClass::Find(value.AsString())) reader.Error("there is no such component");
        } else if (key != "children") reader.Error("is unknown");
    }
    auto readChildren = [&](const Json& children) {
        for (const Json& child : children.Items())
            prefab->children.push_back(Read(child, path + "/" + child["name"].AsString()));
    };
    if (from.Has("drawing")) readChildren(ChildrenOfDrawing(from));
    else readChildren(from["children"]);
    return prefab;
}

// Creates the nodes and components but sets no properties, since these may refer to nodes anywhere
// in the tree. Each component is listed in `values` with its data, parents before children, for
// ApplyProperties. The list points into this prefab, which must outlive it.
std::unique_ptr<Node> Prefab::Build(PendingProperties& values) const {
    std::unique_ptr<Node> node(new Node(name));
    node->tag = tag;
    node->layer = layer;
    node->active = active;
    node->realTime = realTime;
    node->localPosition = localPosition;
    node->localRotation = localRotation;
    node->localScale = localScale;
    for (const ComponentData& entry : components) {
        Component& component = node->Add(entry.componentClass->create());
        component.enabled = entry.enabled;
        values.emplace_back(&component, &entry);
    }
    for (const auto& child : children) node->Attach(child->Build(values));
    return node;
}

void Prefab::ApplyProperties(const PendingProperties& values, Node* root) const {
    // Every instance reads the same JSON, so unknown keys are reported for the first one and
    // ignored afterwards.
    Reader reader(path, checked ? Reader::Unknown::Ignored : Reader::Unknown::Error);
    reader.root = root;
    for (const auto& [component, entry] : values) {
        if (entry->properties.Size() == 0) continue;
        reader.owner = component;
        Reader::Scope nodeScope(reader, component->node->name);
        Reader::Scope classScope(reader, entry->componentClass->name);
        ReadFields(entry->properties, PropertiesOf(*component), reader);
    }
    // An abstract prefab may lack required values, so it isn't validated. Nor is one whose
    // properties had errors, which would only cause more of them.
    if (!checked && !isAbstract && reader.Errors().empty()) Validate(values, reader);
    checked = true;
}

void Prefab::Validate(const PendingProperties& values, Reader& reader) {
    auto forEachComponent = [&](auto check) {
        for (const auto& [component, entry] : values) {
            Reader::Scope nodeScope(reader, component->node->name);
            Reader::Scope classScope(reader, entry->componentClass->name);
            check(*component);
        }
    };
    forEachComponent([&](Component& component) { ValidateFields(PropertiesOf(component), reader); });
    // The components' own checks run only once the fields of all components have passed, so they
    // can rely on required values, even those of other components.
    if (reader.Errors().empty()) forEachComponent([&](Component& component) { component.Validate(reader); });
}

Node* Prefab::Instantiate(Node* parent, const Vec2* position, float rotation) const {
    PendingProperties values;
    std::unique_ptr<Node> instance = Build(values);
    ApplyProperties(values, instance.get());
    // The hook runs before the name gets its suffix and before the instance joins the scene.
    if (onInstantiate) onInstantiate(*instance);
    instance->name += "(Clone)";
    Node* node = (parent ? parent : Scene::SceneRoot())->Attach(std::move(instance));
    // Without a position, the instance keeps the prefab's local transform and `rotation` is
    // ignored.
    if (position) {
        node->SetWorldRotation(rotation);
        node->SetWorldPosition(*position);
    }
    // Activation comes last, so whatever it wakes finds the properties, parent and position
    // already set.
    node->UpdateActiveState();
    return node;
}

std::unique_ptr<Node> Prefab::InstantiateDetached() const {
    PendingProperties values;
    std::unique_ptr<Node> instance = Build(values);
    ApplyProperties(values, instance.get());
    return instance;
}

bool Prefab::Has(const std::type_info& type) const {
    return std::any_of(components.begin(), components.end(),
                       [&](const ComponentData& entry) { return entry.componentClass->type == type; });
}

Node* Prefab::Instantiate(Node* parent) const { return Instantiate(parent, nullptr, 0); }
Node* Prefab::Instantiate(Vec2 position, float rotation, Node* parent) const {
    return Instantiate(parent, &position, rotation);
}

void Prefab::InstantiateChildren() const {
    if (!components.empty()) LogError(path + ": a scene's root cannot have components");
    PendingProperties values;
    std::vector<Node*> nodes;
    for (const auto& child : children) nodes.push_back(Scene::SceneRoot()->Attach(child->Build(values)));
    // One pass over all the children, with the scene's root as the starting point, lets properties
    // refer from one top-level node to another.
    ApplyProperties(values, Scene::SceneRoot());
    for (Node* node : nodes) {
        if (onInstantiate) onInstantiate(*node);
    }
    // A separate loop, so that no node is activated before the hook has run on all of them.
    for (Node* node : nodes) node->UpdateActiveState();
}

Node* Instantiate(std::string_view path, Node* parent) {
    const Prefab* found = Prefab::Load(path);
    return found ? found->Instantiate(parent) : nullptr;
}

Node* Instantiate(std::string_view path, Vec2 position, float rotation, Node* parent) {
    const Prefab* found = Prefab::Load(path);
    return found ? found->Instantiate(position, rotation, parent) : nullptr;
}

}   // namespace engine
