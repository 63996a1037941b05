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
#include "platform/graphics/pictures.h"
#include "platform/io/resources.h"

// Loads all that the game loads by path and names file and key of whatever is wrong. It grows with the game:
// - a new kind of file is a line in `folders` with the function that checks one;
// - a field of a component that names something is a line in `names`: what its name ends with, and the function that
//   looks for the thing. Faults go to the log, as everywhere.
// Templates that are named but still to be made stand in to_come.txt.

namespace {

std::filesystem::path ProjectFolder() { return FindResource("Data/levels.txt").parent_path() / "../.."; }

// What stands in to_come.txt, and all templates, by the last part of their path.
struct Templates {
    std::set<std::string> made, toCome;

    Templates() {
        for (const char* folder : {"Prefabs", "UI", "Dialog", "Scenes"}) {
            for (const std::string& path : ListResources(folder)) made.insert(std::filesystem::path(path).stem());
        }
        std::ifstream lines(ProjectFolder() / "tests/to_come.txt");
        EXPECT_TRUE(lines.is_open());
        for (std::string line; std::getline(lines, line);) {
            if (!line.empty() && line[0] != '#') toCome.insert(line);
        }
    }
    static const Templates& Instance() {
        static const Templates templates;
        return templates;
    }
};

// Names

void CheckPicture(const std::string& name) { FindPicture(name); }

void CheckTemplateName(const std::string& name) {
    const Templates& templates = Templates::Instance();
    std::string last = std::filesystem::path(name).filename();
    if (!templates.made.contains(last) && !templates.toCome.contains(last)) {
        LogFault("there is no template \"" + name + "\"");
    }
}

void CheckOperation(const std::string& name) {
    static const std::set<std::string, std::less<>> all = [] {
        std::set<std::string, std::less<>> all;
        for (const ComponentClass* kind : ComponentClass::All()) {
            std::vector<std::string_view> operations;
            kind->make()->ListCalled(operations);
            all.insert(operations.begin(), operations.end());
        }
        return all;
    }();
    if (!all.contains(name)) LogFault("no component has the operation \"" + name + "\"");
}

void CheckTextKey(const std::string& key) {
    static const auto known = Localization::LoadTable("Data/Localization/English");
    static const auto sentences = Localization::LoadTable("Data/Localization/Sentences/English");
    if (!known.contains(key) && !sentences.contains(key)) LogFault("there is no text \"" + key + "\"");
}

const struct {
    std::string_view ending;
    void (*check)(const std::string& name);
} names[] = {
    {"icture", CheckPicture},  {"Name", CheckTemplateName}, {"row", CheckTemplateName},
    {"calls", CheckOperation}, {"key", CheckTextKey},       {"Key", CheckTextKey},
};

// All texts among a component's values, also those in lists and records.
void CheckNames(const Json& value, const std::string& field) {
    for (size_t index = 0; index < value.Size(); ++index) {
        CheckNames(value[index], value.IsObject() ? value.Key(index) : field);
    }
    if (value.AsText().empty()) return;
    for (const auto& [ending, check] : names) {
        if (field.ends_with(ending)) check(value.AsText());
    }
}

// Animators

using Words = std::vector<std::string_view>;

bool Has(const Words& words, std::string_view word) {
    return std::find(words.begin(), words.end(), word) != words.end();
}

bool IsAnswered(const Node& animator, std::string_view operation) {
    for (const Node* node = &animator; node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            Words called;
            component->ListCalled(called);
            if (Has(called, operation)) return true;
        }
    }
    return false;
}

// Clips that components put in place of others.
class ClipCollector : public FieldVisitor {
public:
    std::vector<const Clip*> clips;

private:
    void Visit(const char*, void* value, const ValueKind& kind) override {
        if (&kind == &KindOf<const Clip*>()) clips.push_back(*static_cast<const Clip**>(value));
        else if (&kind == &KindOf<std::vector<const Clip*>>()) {
            for (const Clip* clip : *static_cast<std::vector<const Clip*>*>(value)) clips.push_back(clip);
        }
        std::erase(clips, nullptr);
    }
};

// Which parts of a clip no template has that uses it, in whichever file: families share clips.
struct LostParts {
    std::string file;   // that of the first user
    std::set<std::string> parts;
};
std::map<const Clip*, LostParts> lostParts;

void CheckAnimators(Node& root) {
    ClipCollector replacing;
    for (Component* component : root.AllBelow<Component>()) component->VisitAuthored(replacing);
    Words raised;
    for (Animator* animator : root.AllBelow<Animator>()) {
        const StateMachine* machine = animator->Machine();
        if (!machine) continue;
        std::vector<const Clip*> clips = replacing.clips;
        for (const auto& clip : machine->clips) clips.push_back(clip.get());
        for (const Clip* clip : clips) {
            for (const Clip::Event& event : clip->events) {
                raised.push_back(event.operation);
                if (IsAnswered(*animator->GetNode(), event.operation)) continue;
                LogFault(machine->path + ": " + clip->name + " calls " + event.operation + ", which nothing above " +
                         animator->GetNode()->name + " has");
            }
        }
        if (machine->always) clips.push_back(machine->always.get());
        for (const Clip* clip : clips) {
            LostParts all{machine->path, {clip->parts.begin(), clip->parts.end()}};
            LostParts& lost = lostParts.try_emplace(clip, all).first->second;
            std::erase_if(lost.parts, [&](const auto& part) { return Part::Find(*animator->GetNode(), part); });
        }
    }
    for (Component* component : root.AllBelow<Component>()) {
        Words awaited;
        component->ListAwaited(awaited);
        for (std::string_view operation : awaited) {
            if (Has(raised, operation)) continue;
            LogFault(component->GetNode()->name + "." + std::string(component->ClassName()) + " waits for " +
                     std::string(operation) + ", which no clip calls");
        }
    }
}

// Files

void CheckNodes(Node& root) {
    for (Component* component : root.AllBelow<Component>()) {
        const Node* node = component->GetNode();
        if (node->tag == "Localize") CheckTextKey(node->name);
        auto visit = [](void* owner, FieldVisitor& visitor) { static_cast<Component*>(owner)->VisitAuthored(visitor); };
        CheckNames(WriteFields({visit, component}), "");
    }
    CheckAnimators(root);
}

void CheckTemplate(const std::string& path) { CheckNodes(*Template::ReadFile(path)->CopyAside()); }

void CheckAnimations(const std::string& path) {
    auto machine = StateMachine::Read(Json::Load(FindResource(path + ".json").string()), path);
    for (const auto& clip : machine->clips) {
        for (const Clip::Switch& change : clip->switches) {
            for (const std::string& picture : change.pictures) FindPicture(picture);
        }
    }
}

// Players see nothing where a text is missing. How long texts may be is told by tools/texts/check.py.
void CheckTexts(const std::string& path) {
    std::string folder = path.substr(0, path.rfind('/') + 1);
    auto texts = Localization::LoadTable(path);
    for (const auto& [key, item] : Localization::LoadTable(folder + "English")) {
        if (texts[key].value.empty()) LogFault("the text \"" + key + "\" is missing");
    }
}

const struct {
    const char* name;
    void (*check)(const std::string& path);
} folders[] = {
    {"Animations", CheckAnimations}, {"Prefabs", CheckTemplate}, {"UI", CheckTemplate},
    {"Dialog", CheckTemplate},       {"Scenes", CheckTemplate},  {"Data/Localization", CheckTexts},
};

struct ContentTest : testing::Test {
    void SetUp() override { before = FaultCount(); }
    // Whatever went into the log since, with the file that it was found in.
    void Report(const std::string& path) {
        for (const std::string& fault : FaultsAfter(before)) ADD_FAILURE() << path << ": " << fault;
        before = FaultCount();
    }
    int before = 0;
};

TEST_F(ContentTest, AllFilesAreWhole) {
    lostParts.clear();
    for (const auto& [folder, check] : folders) {
        for (const std::string& file : ListResources(folder)) {
            if (!file.ends_with(".json")) continue;
            std::string path = file.substr(0, file.rfind('.'));
            try {
                check(path);
            } catch (const DataFault& fault) {
                LogFault(fault.what());
            }
            Report(path);
        }
    }
    for (const auto& [clip, lost] : lostParts) {
        for (const std::string& part : lost.parts) {
            ADD_FAILURE() << lost.file << ": " << clip->name << ": no template that uses it has the part \"" << part
                          << "\"";
        }
    }
}

TEST_F(ContentTest, AllTablesAreWhole) {
    GameData data;
    data.LoadData();
    Report("Data");
    UIConfig config;
    config.Init();
    Report("Data/Configs");
    for (const auto& [name, enemy] : data.enemies) CheckTemplateName(enemy.enemyName);
    Report("Data/enemies.txt");
    for (const auto& [id, item] : data.dropItems) CheckTemplateName(item.itemName);
    Report("Data/dropitems.txt");
}

// Reads all of the game's source files.
void ReadCode(const std::function<void(const std::string& code, const std::string& file)>& look) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(ProjectFolder() / "src")) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream stream(file.path());
        look({std::istreambuf_iterator<char>(stream), {}}, file.path().filename());
    }
}

// A misspelt name in the code would show only when the thing is wanted: SpawnObject("EnemyBulet", "Bullets/").
TEST_F(ContentTest, TemplatesThatCodeAsksForAreThere) {
    int found = 0;
    ReadCode([&](const std::string& code, const std::string& file) {
        for (std::string_view call : {"SpawnObject(\"", "SpawnEnemy(\"", "SpawnBullet(\"", "SpawnFlare(\"",
                                      "Explode(\"", "LoadScene(\"", "Copy(\"", "Template::Load(\""}) {
            for (size_t at = code.find(call); at != std::string::npos; at = code.find(call, at + 1)) {
                size_t begin = at + call.size(), end = code.find('"', begin);
                std::string name = code.substr(begin, end - begin);
                if (name.ends_with('/') || name.empty()) continue;   // goes on with a variable
                CheckTemplateName(name);
                ++found;
            }
        }
        Report(file);
    });
    EXPECT_GT(found, 0);
}

// Texts' keys are known by how they begin. Some nodes are named like them: Child("txt_gold").
TEST_F(ContentTest, TextsThatCodeAsksForAreThere) {
    for (std::string_view key : enum_names::All<LocalizationKey>()) {
        if (!key.empty()) CheckTextKey(std::string(key));
    }
    Report("LocalizationKey");
    static const std::regex literal(R"re((\w*)\(?"((btn|tit|txt|lb|lbl|item)_\w*\w)")re");
    int found = 0;
    ReadCode([&](const std::string& code, const std::string& file) {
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

// The list shrinks: whoever makes a template takes it out.
TEST_F(ContentTest, NothingIsStillToComeThatIsThere) {
    const Templates& templates = Templates::Instance();
    EXPECT_FALSE(templates.made.empty());
    for (const std::string& name : templates.toCome) {
        EXPECT_FALSE(templates.made.contains(name)) << "take " << name << " out of tests/to_come.txt";
    }
}

// Would hang without a clip that calls Shoot.
class Cannon : public Component {
public:
    void Shoot() {}
    std::string bulletName, smokePicture, textKey;
    CALLED(Shoot)
    AWAITED(Shoot)
    AUTHORED(Component, bulletName, smokePicture, textKey)
};
COMPONENT(Cannon)

TEST_F(ContentTest, FindsWhatTemplatesLack) {
    const struct {
        const char *cannon, *clip, *fault;
    } cases[] = {
        {"{}", R"({"events": [[0, "Shoot"]]})", ""},
        {"{}", "{}", "Ship.Cannon waits for Shoot, which no clip calls"},
        {"{}", R"({"events": [[0, "Shoot"], [1, "Shot"]]})", "s: Fire calls Shot, which nothing above Body has"},
        {R"({"bulletName": "Nobody"})", R"({"events": [[0, "Shoot"]]})", "there is no template \"Nobody\""},
        {R"({"smokePicture": "Nowhere"})", R"({"events": [[0, "Shoot"]]})", "there is no picture \"Nowhere\""},
        {R"({"textKey": "btn_okay"})", R"({"events": [[0, "Shoot"]]})", "there is no text \"btn_okay\""},
    };
    for (const auto& [cannon, clip, fault] : cases) {
        auto states = StateMachine::Read(Json::Parse(R"({"clips": {"Fire": )" + std::string(clip) + "}}"), "s");
        std::string ship = R"({"name": "Ship", "children": [{"name": "Body", "Animator": {}}], "Cannon": )";
        std::unique_ptr<Node> root = Template::Read(Json::Parse(ship + cannon + "}"), "a ship")->CopyAside();
        root->GetBelow<Animator>()->Use(*states);
        CheckNodes(*root);
        EXPECT_EQ(FaultCount(), before + (*fault ? 1 : 0));
        EXPECT_EQ(FaultCount() > before ? LastFault() : "", fault);
        before = FaultCount();
    }
}

}   // namespace
