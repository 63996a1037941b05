/*
 * Runs the game's content and source code through checks that write to the error log, and turns
 * that log into test failures. ContentTest remembers the error count; Report() and ExpectOnly()
 * look at what was logged since and move the mark, so they must follow directly on the check they
 * belong to. FilesAreValid picks a check by folder, the source scans look for names in string
 * literals, and the Detects tests plant mistakes to prove that the checks notice them. Missing
 * animated parts are the exception: they are gathered across files and judged at the end.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "game/core/localization_manager.h"
#include "game/core/references.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "platform/animation/animator.h"
#include "platform/engine.h"
#include "platform/graphics/regions.h"
#include "platform/io/resources.h"
#include "platform/ui/button.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"

// Loads all content and reports each error with its file and key. Prefabs validate their own references when they are
// instantiated (see docs/content.md); this adds the checks that need a whole hierarchy or several files. For a new kind
// of file, add a row to `folders`. Checks report through LogError.

namespace {

// Data lies two levels below the project folder, hence the climb: /p/a/Data/levels.txt gives
// /p/a/Data/../.., which is /p.
std::filesystem::path ProjectFolder() { return FindResource("Data/levels.txt").parent_path() / "../.."; }

void CheckPrefabPath(const std::string& path) {
    if (!Prefab::Exists(path)) LogError("unknown prefab \"" + path + "\"");
}

void CheckTextKey(const std::string& key) {
    Reader reader("text");
    TextKey(key).Validate(reader);
}

// Methods called by name

using NameList = std::vector<std::string_view>;

bool Contains(const NameList& list, std::string_view name) {
    return std::find(list.begin(), list.end(), name) != list.end();
}

// Searches the caller's own node first and then each ancestor up to the root. Only names are
// compared, so a handler counts whatever its parameters are.
bool HasHandler(const Node& caller, std::string_view method) {
    for (const Node* node = &caller; node; node = node->Parent()) {
        for (const auto& component : node->Components()) {
            NameList methods;
            component->ListMethods(methods);
            if (Contains(methods, method)) return true;
        }
    }
    return false;
}

template <class Widget>
void CheckCalls(Node& root) {
    for (const Widget* widget : root.GetAllInChildren<Widget>()) {
        if (widget->calls.empty() || HasHandler(*widget->GetNode(), widget->calls)) continue;
        LogError(widget->GetNode()->name + " calls " + widget->calls + ", which no component on or above it has");
    }
}

// Animators

// Collects the replacement clips that components refer to.
class ClipCollector : public FieldVisitor {
public:
    std::vector<const Clip*> clips;

private:
    void Visit(const char*, void* value, const ValueType& kind) override {
        // Types are compared by the address of their descriptor. A match also makes the cast from
        // void* valid, as the field is then known to hold exactly this type.
        if (&kind == &ValueTypeOf<const Clip*>()) clips.push_back(*static_cast<const Clip**>(value));
        else if (&kind == &ValueTypeOf<std::vector<const Clip*>>()) {
            for (const Clip* clip : *static_cast<std::vector<const Clip*>*>(value)) clips.push_back(clip);
        }
        // A reference that was left unset arrives as null, and CheckAnimators() dereferences each
        // clip.
        std::erase(clips, nullptr);
    }
};

// Parts that a clip animates but none of its prefabs has. Tracked across files because enemy families share clips.
struct MissingParts {
    std::string file;   // the first state machine that uses the clip
    std::set<std::string> parts;
};
// Keyed by address, so prefabs that share a loaded clip share one entry. The clips must still be
// alive when FilesAreValid prints their names.
std::map<const Clip*, MissingParts> missingParts;

void CheckAnimators(Node& root) {
    ClipCollector replacements;
    for (Component* component : root.GetAllInChildren<Component>()) component->VisitProperties(replacements);
    // Holds views into the clips' own strings, valid while the machines are. It is filled from all
    // animators before the last loop reads it, since the event that a component waits for may come
    // from an animator anywhere in the prefab.
    NameList raised;
    for (Animator* animator : root.GetAllInChildren<Animator>()) {
        const StateMachine* machine = animator->Machine();
        if (!machine) continue;
        // Nothing here tells which animator will play a replacement, so each animator is checked
        // against all of them.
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
        // Added after the event loop, so for this clip just the animated parts are checked.
        if (machine->always) clips.push_back(machine->always.get());
        for (const Clip* clip : clips) {
            MissingParts all{machine->path, {clip->parts.begin(), clip->parts.end()}};
            // Only the first use of a clip stores the full list; later ones get the existing
            // entry, and each prefab strikes out the parts it has. If a clip moves Wing and Tail,
            // a prefab with Wing leaves Tail, and a second one with Tail leaves nothing to report.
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
        // A node tagged Localize uses its own name as its text key.
        if (component->GetNode()->tag == "Localize") CheckTextKey(component->GetNode()->name);
    }
    CheckAnimators(root);
}

void CheckPrefab(const Prefab& prefab, const Json& tree) {
    std::unique_ptr<Node> root = prefab.InstantiateDetached();
    CheckNodes(*root);
    if (prefab.IsAbstract()) return;
    // "inside" names a component class that sits above this prefab in use. Adding one to the root
    // lets the search for handlers find its methods. It comes after CheckNodes(), so it is not
    // checked itself and cannot answer for clip events.
    if (const ComponentClass* ancestor = ComponentClass::Find(tree["inside"].AsString())) root->Add(ancestor->create());
    CheckCalls<Button>(*root);
    CheckCalls<Toggle>(*root);
    CheckCalls<Slider>(*root);
}

void CheckPrefabFile(const std::string& path) {
    // The tree is read with its bases merged in, because "inside" may be set in a base.
    CheckPrefab(*Prefab::ReadFile(path), Prefab::ResolveBases(Json::Load(FindResource(path + ".json").string())));
}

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
        // Indexing adds an empty entry for an absent key, so absent and blank translations are
        // reported alike. English passes through here too and is compared with itself. Keys that
        // English lacks are not looked at.
        if (texts[key].value.empty()) LogError("the translation of \"" + key + "\" is missing");
    }
}

const struct {
    const char* name;
    void (*check)(const std::string& path);
} folders[] = {
    {"Animations", CheckAnimations}, {"Prefabs", CheckPrefabFile}, {"UI", CheckPrefabFile},
    {"Dialog", CheckPrefabFile},     {"Scenes", CheckPrefabFile},  {"Data/Localization", CheckTranslations},
};

struct ContentTest : testing::Test {
    void SetUp() override { before = ErrorCount(); }
    // Fails the test for each error logged since the last call, naming `path`.
    void Report(const std::string& path) {
        for (const std::string& error : ErrorsAfter(before)) ADD_FAILURE() << path << ": " << error;
        before = ErrorCount();
    }
    // Expects that one error containing `text` was logged since the last call, or none if `text` is empty.
    void ExpectOnly(std::string_view text) {
        // The exchange hands over the old mark and sets the new one in one step, so the next call
        // starts after these errors even if an expectation below fails.
        std::vector<std::string> errors = ErrorsAfter(std::exchange(before, ErrorCount()));
        // Guards errors[0], and also fails a planted mistake that logs a second error.
        ASSERT_EQ(errors.size(), text.empty() ? 0u : 1u) << testing::PrintToString(errors);
        if (!text.empty()) {
            EXPECT_NE(errors[0].find(text), std::string::npos) << errors[0];
        }
    }
    int before = 0;
};

TEST_F(ContentTest, FilesAreValid) {
    // The other tests fill this map through CheckNodes() too, with clips that may be gone by now.
    missingParts.clear();
    for (const auto& [folder, check] : folders) {
        for (const std::string& file : ListResources(folder)) {
            if (!file.ends_with(".json")) continue;
            std::string path = file.substr(0, file.rfind('.'));
            try {
                check(path);
            } catch (const DataError& error) {
                // A file that cannot be read costs only its own check: the error is reported under
                // its path and the loop goes on.
                LogError(error.what());
            }
            Report(path);
        }
    }
    // Waits until all folders are done, because a later prefab may still have the part.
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
    for (const auto& [name, enemy] : data.enemies) CheckPrefabPath(EnemyName(enemy.enemyName).Path());
    Report("Data/enemies.txt");
    for (const auto& [id, item] : data.dropItems) CheckPrefabPath(PickupName(item.itemName).Path());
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
    // Each pattern ends with the opening quote, so only calls with a literal as first argument
    // match. The plain search also accepts longer function names that end in one of these. An
    // empty folder means that the literal is the full path.
    const struct {
        std::string_view call;
        const char* folder;
    } calls[] = {
        {"SpawnObject(\"", "Prefabs/"},
        {"SpawnEnemy(\"", "Prefabs/Enemies/"},
        {"SpawnBullet(\"", "Prefabs/Bullets/"},
        {"SpawnFlare(\"", "Prefabs/Flares/"},
        {"Explode(\"", "Prefabs/Effects/"},
        {"LoadScene(\"", "Scenes/"},
        {"Instantiate(\"", ""},
        {"Prefab::Load(\"", ""},
    };
    static const std::regex folderArgument(R"re(, *"([\w/]+/)"\))re");
    int found = 0;
    ForEachSourceFile([&](const std::string& code, const std::string& file) {
        for (const auto& [call, folder] : calls) {
            for (size_t at = code.find(call); at != std::string::npos; at = code.find(call, at + 1)) {
                size_t begin = at + call.size(), end = code.find('"', begin);
                // Cutting the rest at the semicolon keeps the folder search inside this statement.
                // For SpawnObject("EnemyBullet", "Bullets/"); the name is EnemyBullet, the
                // subfolder Bullets/ goes in front, and Prefabs/Bullets/EnemyBullet is looked up.
                std::string name = code.substr(begin, end - begin), rest = code.substr(end, code.find(';', end) - end);
                if (name.ends_with('/') || name.empty()) continue;   // the rest of the name is a variable
                std::smatch subfolder;
                if (std::regex_search(rest, subfolder, folderArgument)) name = subfolder.str(1) + name;
                CheckPrefabPath(folder + name);
                ++found;
            }
        }
        Report(file);
    });
    // Without this, patterns that no longer match any call would let the test pass without
    // checking a name.
    EXPECT_GT(found, 0);
}

// Text keys are recognised by their prefix. Node lookups such as Child("txt_gold") are skipped.
TEST_F(ContentTest, TextKeysUsedInCodeExist) {
    for (std::string_view key : enum_names::All<LocalizationKey>()) {
        if (!key.empty()) CheckTextKey(std::string(key));
    }
    Report("LocalizationKey");
    // Group 1 is the word before the quote, such as Child in Child("txt_gold"); group 2 is the key
    // and group 3 its prefix. The final \w asks for at least one character after the underscore,
    // so "txt_" alone does not match.
    static const std::regex literal(R"re((\w*)\(?"((btn|tit|txt|lb|lbl|item)_\w*\w)")re");
    int found = 0;
    ForEachSourceFile([&](const std::string& code, const std::string& file) {
        for (std::sregex_iterator match(code.begin(), code.end(), literal), end; match != end; ++match) {
            std::string caller = (*match)[1], key = (*match)[2];
            // A trailing underscore means that the code appends the rest of the key, so there is
            // no full key to check.
            if (key.ends_with('_') || caller.starts_with("Child") || caller.starts_with("Find")) continue;
            if (caller == "Add") continue;   // an analytics parameter
            CheckTextKey(key);
            ++found;
        }
        Report(file);
    });
    EXPECT_GT(found, 0);
}

// Would hang without a clip that calls Shoot.
class Cannon : public Component {
public:
    void Shoot() {}
    METHODS(Shoot)
    REQUIRED_EVENTS(Shoot)
    PROPERTIES(Component)
};
COMPONENT(Cannon)

TEST_F(ContentTest, DetectsClipErrors) {
    const struct {
        const char *clip, *error;
    } cases[] = {
        {R"({"events": [[0, "Shoot"]]})", ""},
        {"{}", "Ship.Cannon waits for Shoot, which no clip calls"},
        {R"({"events": [[0, "Shoot"], [1, "Shot"]]})", "s: Fire calls Shot, which no component on or above Body has"},
    };
    for (const auto& [clip, error] : cases) {
        auto states = StateMachine::Read(Json::Parse(R"({"clips": {"Fire": )" + std::string(clip) + "}}"), "s");
        // Cannon sits above the Animator, so the valid case also proves that the handler search
        // climbs.
        Json ship = Json::Parse(R"({"name": "Ship", "Cannon": {}, "children": [{"name": "Body", "Animator": {}}]})");
        std::unique_ptr<Node> root = Prefab::Read(ship, "a ship")->InstantiateDetached();
        // The machine has to be set on an instance, which is why CheckNodes() is called directly
        // and not through CheckPrefab(). states is declared before root and so outlives it.
        root->GetInChildren<Animator>()->SetMachine(*states);
        CheckNodes(*root);
        ExpectOnly(error);
    }
}

// Each case plants one mistake, most of them in a real prefab.
TEST_F(ContentTest, DetectsPrefabErrors) {
    // List positions in the messages count from 1: listLocalize.2 is "ok?", the second entry. An
    // empty error marks a change that has to pass.
    const struct {
        const char *base, *change, *error;
    } cases[] = {
        {"Prefabs/Enemies/Base/Creep", R"("Shooter": {})", "Case: X.Shooter.shootPoint: is required"},
        {"Prefabs/Enemies/Worker1", R"("Worker": {"charging": "Bdy"})", "X.Worker.charging: there is no node \"Bdy\""},
        {"Prefabs/Enemies/Worker1", R"("Worker": {"bulletName": "Worker1"})",
         "Worker.bulletName: there is no Prefabs/Bullets/ prefab \"Worker1\""},
        {"Prefabs/Enemies/Worker1", R"("Worker": {"explodeEffectName": ""})", "explodeEffectName: is required"},
        {"UI/Kit/Panel", R"("Toggle": {})", ""},   // its knob and text are optional
        {"UI/Kit/Panel", R"("Sprite": {"picture": "Nowhere"})", "Sprite.picture: there is no picture \"Nowhere\""},
        {"UI/Kit/Panel", R"("LocalizedText": {"key": "btn_okay"})", "key: there is no text key \"btn_okay\""},
        {"UI/Kit/Panel", R"("ListLocalize": {"listLocalize": ["btn_ok", "ok?"]})", "listLocalize.2: there is no text"},

        {"UI/Menu/LevelNode", R"("inside": "UIInGame")", "X calls Level_OnClick, which no"},
        {"UI/Layers/Quit", R"("children": [{"name": "B", "Button": {"calls": "Shoot"}}])", "B calls Shoot, which no"},
        {"UI/Layers/Quit", R"("children": [{"name": "B", "Toggle": {"calls": "Shoot"}}])", "B calls Shoot, which no"},
        {"UI/Layers/Quit", R"("children": [{"name": "B", "Slider": {"calls": "Shoot"}}])", "B calls Shoot, which no"},

        {"Prefabs/Enemies/Diptera", R"("DipteraBehavior": {"lineGun": "Body/Line"})", "lineGun: there is no node"},
        {"Prefabs/Enemies/Diptera",
         R"("children": [{"name": "Body/LinearLockOnShot", "Gun": {"bulletName": "EnemyBullet"}}])",
         "Gun.bulletName: \"EnemyBullet\" is not a BossBullet"},
        {"Prefabs/Enemies/Diptera", R"("children": [{"name": "Torso", "BossHitBox": {}}])",
         "two hit boxes are named \"Torso\""},
        {"Prefabs/Enemies/Diptera", R"("DipteraBehavior": {"phases": [{"phaseGuns": ["Body/Torso"]}]})",
         "phases.1.phaseGuns.1: \"Body/Torso\" has no component"},
        {"Prefabs/Enemies/SuperShooter", R"("SuperShooterBehavior": {"phases": []})", "phases: is required"},
        {"Prefabs/Enemies/SuperShooter", R"("SuperShooterBehavior": {"phases": [{"hitBoxNames": ["Hul"]}]})",
         "phases.1.hitBoxNames: there is no hit box \"Hul\""},
        {"Prefabs/Enemies/SuperShooter", R"("SuperShooterBehavior": {"phases": [{"hitBoxNames": ["Hull", "Hull"]}]})",
         "\"Hull\" is listed twice"},
        {"Prefabs/Enemies/SuperShooter",
         R"("SuperShooterBehavior": {"phases": [{"hitBoxNames": ["Hull"], "damagedParts": [{}]}]})",
         "phases.1.damagedParts.1.damagedParent: is required"},
    };
    for (const auto& [base, change, error] : cases) {
        SCOPED_TRACE(change);
        // The first row gives {"name": "X", "from": "Prefabs/Enemies/Base/Creep", "Shooter": {}},
        // a prefab that differs from its base by its name and the change alone.
        Json file = Json::Parse(R"({"name": "X", "from": ")" + std::string(base) + "\", " + change + "}");
        Json tree = Prefab::ResolveBases(file);
        CheckPrefab(*Prefab::Read(tree, "Case"), tree);
        ExpectOnly(error);
    }
}

}   // namespace
