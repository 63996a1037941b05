/*
 * Turns JSON prefab files into templates, and templates into nodes. LoadTree finds a file, merges
 * it over its base and caches the JSON; Read makes a tree of templates from that, adding children
 * for a drawing's parts. Copying has two phases: Build creates the nodes and components and notes
 * which piece each component came from, then Give reads the authored values into them. Two static
 * caches, one of JSON trees and one of finished templates, are keyed by the folded path and keep
 * failures as well.
 */
#include "platform/scene/template.h"

#include <unordered_map>

#include "platform/base/log.h"
#include "platform/graphics/pictures.h"
#include "platform/io/resources.h"
#include "platform/scene/preparation.h"
#include "platform/scene/stage.h"

namespace engine {

namespace {

std::string BaseName(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

bool IsComponent(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

// Returns a file's JSON, merged over the prefab named by its "from" key. A broken file is reported once and yields
// null.
const Json& LoadTree(const std::string& path);

void MergeChildren(Json& base, const Json& changes);

// Applies overrides to a node: plain keys are replaced, components are merged field by field, and null removes a
// component.
void MergeNode(Json& base, const Json& changes) {
    for (size_t index = 0; index < changes.Size(); ++index) {
        const std::string& key = changes.Key(index);
        const Json& change = changes[index];
        const Json* existing = base.Find(key);
        if (key == "children" && existing) MergeChildren(const_cast<Json&>(*existing), change);
        else if (IsComponent(key) && change.IsNone()) base.Remove(key);
        else if (IsComponent(key) && existing && change.IsObject()) MergeNode(const_cast<Json&>(*existing), change);
        else if (key != "from") base.Set(key, change);
    }
}

// Children are matched by name, deeper descendants by path: "Frame/Title".
void MergeChildren(Json& base, const Json& changes) {
    for (const Json& change : changes.Items()) {
        const std::string& path = change["name"].AsText();
        size_t slash = path.find('/');
        std::string name = path.substr(0, slash);
        // An unnamed change matches nothing and is appended as a new child. Among equal names the
        // first child wins.
        auto match = std::find_if(base.Items().begin(), base.Items().end(),
                                  [&](const Json& child) { return !name.empty() && child["name"].AsText() == name; });
        if (slash == std::string::npos) {
            if (match == base.Items().end()) base.Add(change);
            else MergeNode(*match, change);
            continue;
        }
        if (match == base.Items().end()) throw DataFault("cannot override " + path + ": no child named " + name);
        // Peels one name off the path and recurses: "Frame/Title" finds the child Frame, then
        // merges a list with one change named "Title" into Frame's children. The last name may be
        // new and is then added; those before it must exist.
        Json nested = change;
        nested.Set("name", path.substr(slash + 1));
        if (!match->Has("children")) match->Set("children", Json::MakeList());
        Json list = Json::MakeList();
        list.Add(std::move(nested));
        MergeChildren(const_cast<Json&>((*match)["children"]), list);
    }
}

Json Resolve(const Json& node) {
    Json tree = Json::MakeObject();
    if (const Json* from = node.Find("from")) {
        tree = LoadTree(from->AsText());
        if (!tree.IsObject()) {
            LogFault("base prefab \"" + from->AsText() + "\" not found");
            tree = Json::MakeObject();
        }
    }
    MergeNode(tree, node);
    if (const Json* children = tree.Find("children")) {
        // Done after the merge, so that children added by this file can name a prefab of their
        // own. Inherited ones were resolved with their base.
        for (Json& child : const_cast<Json*>(children)->Items()) child = Resolve(child);
    }
    return tree;
}

// The root node is named after the file by default, not after its base prefab.
Json ResolveFile(const std::filesystem::path& file, const std::string& path) {
    Json node = Json::Load(file.string()), tree = Resolve(node);
    if (!node.Has("name")) tree.Set("name", BaseName(path));
    return tree;
}

std::unordered_map<std::string, Json>& Trees() {
    static std::unordered_map<std::string, Json> trees;
    return trees;
}

const Json& LoadTree(const std::string& path) {
    std::string folded = FoldCase(path);
    // The empty object goes in before the file is read. A prefab that reaches itself through
    // "from" finds this entry and merges over nothing, instead of recursing without end.
    auto [found, isNew] = Trees().try_emplace(folded, Json::MakeObject());
    if (!isNew) return found->second;
    std::filesystem::path file = FindResource(path + ".json");
    if (file.empty()) {
        LogFault("prefab not found: " + path);
        return found->second = Json();
    }
    try {
        Json tree = ResolveFile(file, path);
        // Looks the key up again, because loading a base may have added entries, and a rehash
        // invalidates the iterator.
        return Trees()[folded] = std::move(tree);
    } catch (const DataFault& error) {
        LogFault(error.what());
        return Trees()[folded] = Json();
    }
}

// Generates a sprite child for each part of the node's drawing, then merges the prefab's own children over them by
// name.
Json ChildrenOf(const Json& node) {
    const Json* drawing = node.Find("drawing");
    if (!drawing) return node["children"];
    Json children = Json::MakeList();
    const std::string& name = drawing->AsText();
    for (const Picture* part : FindParts(name)) {
        Json& child = children.Add(Json::MakeObject());
        // Cuts off the drawing's name and one separator: for "Enemies/Worker1" that is 16
        // characters, so "Enemies/Worker1/Body" becomes "Body".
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

// Replaces the cached JSON but no finished template. Once Load has been called for this path it
// keeps its first result, so add the prefab before that.
void Template::Add(std::string_view path, const Json& from) { Trees()[FoldCase(path)] = Resolve(from); }

const Template* Template::Load(std::string_view path) {
    static std::unordered_map<std::string, std::shared_ptr<const Template>> prefabs;
    // The null entry made here stays if the tree is broken, so later calls return null without
    // another try. Entries are never removed, which keeps returned pointers valid.
    auto [found, isNew] = prefabs.try_emplace(FoldCase(path));
    if (isNew) {
        const Json& tree = LoadTree(std::string(path));
        if (tree.IsObject()) found->second = Read(tree, std::string(path));
    }
    return found->second.get();
}

std::shared_ptr<const Template> Template::ReadFile(const std::string& path) {
    // Goes past both caches for the file itself, but a base it names still comes from LoadTree and
    // may be older than its file.
    return Read(ResolveFile(FindResource(path + ".json"), path), path);
}

std::shared_ptr<const Template> Template::Read(const Json& from, const std::string& path) {
    auto prefab = std::make_shared<Template>();
    prefab->path = path;
    prefab->name = from.Has("name") ? from["name"].AsText() : BaseName(path);
    Reader reader(path, Reader::Unknown::Fault);
    for (size_t index = 0; index < from.Size(); ++index) {
        const std::string& key = from.Key(index);
        const Json& value = from[index];
        Reader::Place scope(reader, key);
        if (IsComponent(key)) {
            // A suffix allows several components of one class on a node: "Gun#2".
            const ComponentClass* componentClass = ComponentClass::Find(key.substr(0, key.find('#')));
            if (!componentClass) {
                reader.Fault("there is no such component");
                continue;
            }
            Piece& entry = prefab->pieces.emplace_back(Piece{componentClass, value});
            entry.on = value["on"].AsTruth(true);
            // The switch is no field of the component, so it is taken out before Give, whose first
            // run reports unknown names.
            entry.values.Remove("on");
        } else if (key == "tag") ReadValue(value, prefab->tag, reader);
        else if (key == "layer") ReadValue(value, prefab->layer, reader);
        else if (key == "active") ReadValue(value, prefab->active, reader);
        else if (key == "realTime") ReadValue(value, prefab->realTime, reader);
        else if (key == "at") ReadValue(value, prefab->place, reader);
        else if (key == "turn") ReadValue(value, prefab->turn, reader);
        else if (key == "scale") ReadValue(value, prefab->scale, reader);
        else if (key == "drawing") {
            if (FindParts(value.AsText()).empty()) reader.Fault("there is no such drawing, or it has no parts");
        } else if (key == "name") {
            // MergeChildren strips a path down to its last name as it descends, so a slash left
            // here belongs to an override that found nothing to apply to.
            if (prefab->name.find('/') != std::string::npos) reader.Fault("there is no such node to override");
        } else if (key != "children") reader.Fault("is unknown");
    }
    // Parts are generated only after inheritance is settled, so a derived prefab with another
    // drawing gets that drawing's parts and not the base's.
    const Json children = ChildrenOf(from);
    for (const Json& child : children.Items()) {
        prefab->children.push_back(Read(child, path + "/" + child["name"].AsText()));
    }
    return prefab;
}

std::unique_ptr<Node> Template::Build(Values& values) const {
    std::unique_ptr<Node> node(new Node(name));
    node->tag = tag;
    node->layer = layer;
    node->active = active;
    node->realTime = realTime;
    node->place = place;
    node->turn = turn;
    node->scale = scale;
    for (const Piece& entry : pieces) {
        Component& component = node->Add(entry.kind->make());
        component.enabled = entry.on;
        // Both pointers are borrowed: the component belongs to the new node and the entry to this
        // template, so values must not outlive either.
        values.emplace_back(&component, &entry);
    }
    for (const auto& child : children) node->Attach(child->Build(values));
    return node;
}

// Needs the complete tree from Build, because a value may refer to a node that is built later than
// its own component.
void Template::Give(const Values& values, Node* root) const {
    Reader reader(path, checked ? Reader::Unknown::Ignored : Reader::Unknown::Fault);
    reader.root = root;
    for (const auto& [component, entry] : values) {
        if (entry->values.Size() == 0) continue;
        reader.owner = component;
        Reader::Place nodeScope(reader, component->node->name);
        Reader::Place classScope(reader, entry->kind->name);
        // The pointer goes in as Component* and must leave void* as that same type, since a
        // pointer to a derived class may hold another address.
        auto visit = [](void* owner, FieldVisitor& visitor) { static_cast<Component*>(owner)->VisitAuthored(visitor); };
        ReadFields(entry->values, {visit, component}, reader);
    }
    checked = true;
}

// Values and prepareCopy are dealt with while the tree is still detached. A null position keeps
// the place and turn from the file. Refresh comes last, when the node has its final place.
Node* Template::Copy(Node* parent, const Vec2* position, float rotation) const {
    Values values;
    std::unique_ptr<Node> instance = Build(values);
    Give(values, instance.get());
    if (prepareCopy) prepareCopy(*instance);
    instance->name += "(Clone)";
    Node* node = (parent ? parent : Stage::SceneRoot())->Attach(std::move(instance));
    if (position) {
        node->SetRotation(rotation);
        node->SetPosition(*position);
    }
    node->Refresh();
    return node;
}

// Stops after Give: no prepareCopy, no new name and no Attach, so the caller alone owns the tree.
std::unique_ptr<Node> Template::CopyAside() const {
    Values values;
    std::unique_ptr<Node> instance = Build(values);
    Give(values, instance.get());
    return instance;
}

bool Template::Has(const std::type_info& type) const {
    return std::any_of(pieces.begin(), pieces.end(), [&](const Piece& entry) { return entry.kind->type == type; });
}

Node* Template::Copy(Node* parent) const { return Copy(parent, nullptr, 0); }
Node* Template::Copy(Vec2 position, float rotation, Node* parent) const { return Copy(parent, &position, rotation); }

void Template::CopyChildren() const {
    if (!pieces.empty()) LogFault(path + ": a scene's root cannot have components");
    Values values;
    std::vector<Node*> nodes;
    for (const auto& child : children) nodes.push_back(Stage::SceneRoot()->Attach(child->Build(values)));
    // By now all children hang under the scene root, which is also the reader's root, so values in
    // one child can refer to another. The loop below waits until all of them have their values.
    Give(values, Stage::SceneRoot());
    for (Node* node : nodes) {
        if (prepareCopy) prepareCopy(*node);
        node->Refresh();
    }
}

Node* Copy(std::string_view path, Node* parent) {
    const Template* found = Template::Load(path);
    return found ? found->Copy(parent) : nullptr;
}

Node* Copy(std::string_view path, Vec2 position, float rotation, Node* parent) {
    const Template* found = Template::Load(path);
    return found ? found->Copy(position, rotation, parent) : nullptr;
}

}   // namespace engine
