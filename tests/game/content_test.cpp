#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "game/core/localization_manager.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "platform/animation/animator.h"
#include "platform/engine.h"
#include "platform/graphics/regions.h"
#include "platform/io/resources.h"

// Loads all content and reports each error with its file and key. To extend it:
// - for a new kind of file, add a row to `folders` with the function that checks it;
// - for a component property that refers to something by name, add a row to `names` with the property's suffix and
//   the function that looks the name up. Checks report through LogError.
// Prefabs that are referenced but don't exist yet are listed in to_come.txt.

namespace {

std::filesystem::path ProjectFolder() { return FindResource("Data/levels.txt").parent_path() / "../.."; }

// File names of the existing prefabs and of those listed in to_come.txt.
struct PrefabIndex {
    std::set<std::string> existing, pending;

    PrefabIndex() {
        for (const char* folder : {"Prefabs", "UI", "Dialog", "Scenes"}) {
            for (const std::string& path : ListResources(folder)) existing.insert(std::filesystem::path(path).stem());
        }
        std::ifstream lines(ProjectFolder() / "tests/to_come.txt");
        EXPECT_TRUE(lines.is_open());
        for (std::string line; std::getline(lines, line);) {
            if (!line.empty() && line[0] != '#') pending.insert(line);
        }
    }
    static const PrefabIndex& Instance() {
        static const PrefabIndex prefabs;
        return prefabs;
    }
};

// Names

void CheckSpriteName(const std::string& name) { FindRegion(name); }

void CheckPrefabName(const std::string& name) {
    const PrefabIndex& prefabs = PrefabIndex::Instance();
    std::string last = std::filesystem::path(name).filename();
    if (!prefabs.existing.contains(last) && !prefabs.pending.contains(last)) {
        LogError("unknown prefab \"" + name + "\"");
    }
}

void CheckMethod(const std::string& name) {
    static const std::set<std::string, std::less<>> all = [] {
        std::set<std::string, std::less<>> all;
        for (const ComponentClass* kind : ComponentClass::All()) {
            std::vector<std::string_view> methods;
            kind->create()->ListMethods(methods);
            all.insert(methods.begin(), methods.end());
        }
        return all;
    }();
    if (!all.contains(name)) LogError("no component has the method \"" + name + "\"");
}

void CheckTextKey(const std::string& key) {
    static const auto known = Localization::LoadTable("Data/Localization/English");
    static const auto sentences = Localization::LoadTable("Data/Localization/Sentences/English");
    if (!known.contains(key) && !sentences.contains(key)) LogError("unknown text key \"" + key + "\"");
}

const struct {
    std::string_view suffix;
    void (*check)(const std::string& name);
} names[] = {
    {"icture", CheckSpriteName}, {"Name", CheckPrefabName}, {"row", CheckPrefabName},
    {"calls", CheckMethod},      {"key", CheckTextKey},     {"Key", CheckTextKey},
};

// Checks every string in a component's properties, including nested arrays and objects.
void CheckNames(const Json& value, const std::string& field) {
    for (size_t index = 0; index < value.Size(); ++index) {
        CheckNames(value[index], value.IsObject() ? value.Key(index) : field);
    }
    if (value.AsString().empty()) return;
    for (const auto& [suffix, check] : names) {
        if (field.ends_with(suffix)) check(value.AsString());
    }
}

// Animators

using NameList = std::vector<std::string_view>;

bool Contains(const NameList& list, std::string_view name) {
    return std::find(list.begin(), list.end(), name) != list.end();
}

bool HasHandler(const Node& animator, std::string_view method) {
    for (const Node* node = &animator; node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            NameList methods;
            component->ListMethods(methods);
            if (Contains(methods, method)) return true;
        }
    }
    return false;
}

// Collects the replacement clips that components refer to.
class ClipCollector : public FieldVisitor {
public:
    std::vector<const Clip*> clips;

private:
    void Visit(const char*, void* value, const ValueType& kind) override {
        if (&kind == &ValueTypeOf<const Clip*>()) clips.push_back(*static_cast<const Clip**>(value));
        else if (&kind == &ValueTypeOf<std::vector<const Clip*>>()) {
            for (const Clip* clip : *static_cast<std::vector<const Clip*>*>(value)) clips.push_back(clip);
        }
        std::erase(clips, nullptr);
    }
};

// Parts that a clip animates but none of its prefabs has. Tracked across files because enemy families share clips.
struct MissingParts {
    std::string file;   // the first state machine that uses the clip
    std::set<std::string> parts;
};
std::map<const Clip*, MissingParts> missingParts;

void CheckAnimators(Node& root) {
    ClipCollector replacements;
    for (Component* component : root.GetAllInChildren<Component>()) component->VisitProperties(replacements);
    NameList raised;
    for (Animator* animator : root.GetAllInChildren<Animator>()) {
        const StateMachine* machine = animator->Machine();
        if (!machine) continue;
        std::vector<const Clip*> clips = replacements.clips;
        for (const auto& clip : machine->clips) clips.push_back(clip.get());
        for (const Clip* clip : clips) {
            for (const Clip::Event& event : clip->events) {
                raised.push_back(event.method);
                if (HasHandler(*animator->GetNode(), event.method)) continue;
                LogError(machine->path + ": " + clip->name + " calls " + event.method +
                         ", which no component on or above " + animator->GetNode()->name + " has");
            }
        }
        if (machine->always) clips.push_back(machine->always.get());
        for (const Clip* clip : clips) {
            MissingParts all{machine->path, {clip->parts.begin(), clip->parts.end()}};
            MissingParts& missing = missingParts.try_emplace(clip, all).first->second;
            std::erase_if(missing.parts,
                          [&](const auto& part) { return AnimatedPart::Find(*animator->GetNode(), part); });
        }
    }
    for (Component* component : root.GetAllInChildren<Component>()) {
        NameList required;
        component->ListRequiredEvents(required);
        for (std::string_view method : required) {
            if (Contains(raised, method)) continue;
            LogError(component->GetNode()->name + "." + std::string(component->ClassName()) + " waits for " +
                     std::string(method) + ", which no clip calls");
        }
    }
}

// Files

void CheckNodes(Node& root) {
    for (Component* component : root.GetAllInChildren<Component>()) {
        const Node* node = component->GetNode();
        if (node->tag == "Localize") CheckTextKey(node->name);
        auto visit = [](void* owner, FieldVisitor& visitor) {
            static_cast<Component*>(owner)->VisitProperties(visitor);
        };
        CheckNames(WriteFields({visit, component}), "");
    }
    CheckAnimators(root);
}

void CheckPrefab(const std::string& path) { CheckNodes(*Prefab::ReadFile(path)->InstantiateDetached()); }

void CheckAnimations(const std::string& path) {
    auto machine = StateMachine::Read(Json::Load(FindResource(path + ".json").string()), path);
    for (const auto& clip : machine->clips) {
        for (const Clip::DiscreteTrack& change : clip->discreteTracks) {
            for (const std::string& picture : change.pictures) FindRegion(picture);
        }
    }
}

// A missing translation shows as blank. Lengths are checked by tools/texts/check.py.
void CheckTranslations(const std::string& path) {
    std::string folder = path.substr(0, path.rfind('/') + 1);
    auto texts = Localization::LoadTable(path);
    for (const auto& [key, item] : Localization::LoadTable(folder + "English")) {
        if (texts[key].value.empty()) LogError("the translation of \"" + key + "\" is missing");
    }
}

const struct {
    const char* name;
    void (*check)(const std::string& path);
} folders[] = {
    {"Animations", CheckAnimations}, {"Prefabs", CheckPrefab}, {"UI", CheckPrefab},
    {"Dialog", CheckPrefab},         {"Scenes", CheckPrefab},  {"Data/Localization", CheckTranslations},
};

struct ContentTest : testing::Test {
    void SetUp() override { before = ErrorCount(); }
    // Fails the test for each error logged since the last call, naming `path`.
    void Report(const std::string& path) {
        for (const std::string& error : ErrorsAfter(before)) ADD_FAILURE() << path << ": " << error;
        before = ErrorCount();
    }
    int before = 0;
};

TEST_F(ContentTest, FilesAreValid) {
    missingParts.clear();
    for (const auto& [folder, check] : folders) {
        for (const std::string& file : ListResources(folder)) {
            if (!file.ends_with(".json")) continue;
            std::string path = file.substr(0, file.rfind('.'));
            try {
                check(path);
            } catch (const DataError& error) {
                LogError(error.what());
            }
            Report(path);
        }
    }
    for (const auto& [clip, missing] : missingParts) {
        for (const std::string& part : missing.parts) {
            ADD_FAILURE() << missing.file << ": " << clip->name << ": no prefab that uses it has the part \"" << part
                          << "\"";
        }
    }
}

TEST_F(ContentTest, TablesAreValid) {
    GameData data;
    data.LoadData();
    Report("Data");
    UIConfig config;
    config.Init();
    Report("Data/Configs");
    for (const auto& [name, enemy] : data.enemies) CheckPrefabName(enemy.enemyName);
    Report("Data/enemies.txt");
    for (const auto& [id, item] : data.dropItems) CheckPrefabName(item.itemName);
    Report("Data/dropitems.txt");
}

// Calls `visit` with the contents of each .cpp file in src/.
void ForEachSourceFile(const std::function<void(const std::string& code, const std::string& file)>& visit) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(ProjectFolder() / "src")) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream stream(file.path());
        visit({std::istreambuf_iterator<char>(stream), {}}, file.path().filename());
    }
}

// Otherwise a typo such as SpawnObject("EnemyBulet", "Bullets/") would only show at run time.
TEST_F(ContentTest, PrefabsUsedInCodeExist) {
    int found = 0;
    ForEachSourceFile([&](const std::string& code, const std::string& file) {
        for (std::string_view call : {"SpawnObject(\"", "SpawnEnemy(\"", "SpawnBullet(\"", "SpawnFlare(\"",
                                      "Explode(\"", "LoadScene(\"", "Instantiate(\"", "Prefab::Load(\""}) {
            for (size_t at = code.find(call); at != std::string::npos; at = code.find(call, at + 1)) {
                size_t begin = at + call.size(), end = code.find('"', begin);
                std::string name = code.substr(begin, end - begin);
                if (name.ends_with('/') || name.empty()) continue;   // the rest of the name is a variable
                CheckPrefabName(name);
                ++found;
            }
        }
        Report(file);
    });
    EXPECT_GT(found, 0);
}

// Text keys are recognised by their prefix. Node lookups such as Child("txt_gold") are skipped.
TEST_F(ContentTest, TextKeysUsedInCodeExist) {
    for (std::string_view key : enum_names::All<LocalizationKey>()) {
        if (!key.empty()) CheckTextKey(std::string(key));
    }
    Report("LocalizationKey");
    static const std::regex literal(R"re((\w*)\(?"((btn|tit|txt|lb|lbl|item)_\w*\w)")re");
    int found = 0;
    ForEachSourceFile([&](const std::string& code, const std::string& file) {
        for (std::sregex_iterator match(code.begin(), code.end(), literal), end; match != end; ++match) {
            std::string caller = (*match)[1], key = (*match)[2];
            if (key.ends_with('_') || caller.starts_with("Child") || caller.starts_with("Find")) continue;
            CheckTextKey(key);
            ++found;
        }
        Report(file);
    });
    EXPECT_GT(found, 0);
}

// A prefab must be removed from to_come.txt once it exists.
TEST_F(ContentTest, PendingPrefabListIsCurrent) {
    const PrefabIndex& prefabs = PrefabIndex::Instance();
    EXPECT_FALSE(prefabs.existing.empty());
    for (const std::string& name : prefabs.pending) {
        EXPECT_FALSE(prefabs.existing.contains(name)) << "remove " << name << " from tests/to_come.txt";
    }
}

// Would hang without a clip that calls Shoot.
class Cannon : public Component {
public:
    void Shoot() {}
    std::string bulletName, smokePicture, textKey;
    METHODS(Shoot)
    REQUIRED_EVENTS(Shoot)
    PROPERTIES(Component, bulletName, smokePicture, textKey)
};
COMPONENT(Cannon)

TEST_F(ContentTest, DetectsPrefabErrors) {
    const struct {
        const char *cannon, *clip, *error;
    } cases[] = {
        {"{}", R"({"events": [[0, "Shoot"]]})", ""},
        {"{}", "{}", "Ship.Cannon waits for Shoot, which no clip calls"},
        {"{}", R"({"events": [[0, "Shoot"], [1, "Shot"]]})",
         "s: Fire calls Shot, which no component on or above Body has"},
        {R"({"bulletName": "Nobody"})", R"({"events": [[0, "Shoot"]]})", "unknown prefab \"Nobody\""},
        {R"({"smokePicture": "Nowhere"})", R"({"events": [[0, "Shoot"]]})", "unknown atlas region \"Nowhere\""},
        {R"({"textKey": "btn_okay"})", R"({"events": [[0, "Shoot"]]})", "unknown text key \"btn_okay\""},
    };
    for (const auto& [cannon, clip, error] : cases) {
        auto states = StateMachine::Read(Json::Parse(R"({"clips": {"Fire": )" + std::string(clip) + "}}"), "s");
        std::string ship = R"({"name": "Ship", "children": [{"name": "Body", "Animator": {}}], "Cannon": )";
        std::unique_ptr<Node> root = Prefab::Read(Json::Parse(ship + cannon + "}"), "a ship")->InstantiateDetached();
        root->GetInChildren<Animator>()->SetMachine(*states);
        CheckNodes(*root);
        EXPECT_EQ(ErrorCount(), before + (*error ? 1 : 0));
        EXPECT_EQ(ErrorCount() > before ? LastError() : "", error);
        before = ErrorCount();
    }
}

}   // namespace
