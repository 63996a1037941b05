#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>

#include "game/app/managers.h"
#include "game/session/ui_player_infor.h"
#include "platform/app/application.h"
#include "platform/base/random.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/scene/describe.h"

namespace {

constexpr const char* usage = R"(skyrovant [options]
  --level N         start in a battle at this campaign level
  --scene NAME      start in this scene
  --fresh           play as a new player with a temporary save
  --frames N        run N frames as fast as possible, then exit
  --finger SCRIPT   scripted touch input: "1:0,-3 2.5:1.5,-3 4:up" (seconds:x,y), or "weave"
  --picture FILE    save the last frame as a PNG; SDL_VIDEODRIVER=offscreen needs no display
  --every N         also save a screenshot every N frames
  --seed N          seed the random number generators
  --components [FILTER]   list the components available to prefabs
)";

// Maps each --option to its value, or to "" if it has none.
std::map<std::string, std::string> ParseOptions(int argc, char** argv) {
    std::map<std::string, std::string> options;
    for (int index = 1; index < argc; ++index) {
        std::string name = argv[index];
        if (!name.starts_with("--")) throw std::invalid_argument("unexpected argument: " + name);
        bool hasValue = index + 1 < argc && !std::string_view(argv[index + 1]).starts_with("--");
        options[name.substr(2)] = hasValue ? argv[++index] : "";
    }
    return options;
}

int Play(std::map<std::string, std::string> options) {
    std::string folder;
    if (options.contains("fresh")) {
        folder = std::filesystem::temp_directory_path() / "skyrovant-XXXXXX";
        SetDataFolder(mkdtemp(folder.data()));
        Preferences::Load();
    }
    if (options.contains("seed")) {
        Random::gameplay = Random(std::stoull(options["seed"]));
        Random::cosmetic = Random(std::stoull(options["seed"]) + 1);
    }
    ScriptedRun script{.screenshot = options["picture"],
                       .touchScript = ScriptedRun::ParseTouchScript(options["finger"])};
    if (options.contains("frames")) script.frames = std::stoi(options["frames"]);
    if (options.contains("every")) script.screenshotInterval = std::stoi(options["every"]);

    // StartingScene loads the game data itself; any other start needs it loaded here.
    std::string scene = options.contains("scene") ? options["scene"] : "StartingScene";
    if (options.contains("scene") || options.contains("level")) CreateManagers();
    if (options.contains("level")) {
        scene = "SceneInGame";
        UIPlayerInfor::Instance()->SetCurrentLevel(std::stoi(options["level"]));
        UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    }
    int result = Application::Run(scene, script);
    if (!folder.empty()) std::filesystem::remove_all(folder);
    return result;
}

}   // namespace

int main(int argc, char** argv) {
    try {
        std::map<std::string, std::string> options = ParseOptions(argc, argv);
        if (options.contains("components"))
            return std::fputs(DescribeComponents(options["components"]).c_str(), stdout) < 0;
        if (options.contains("help")) return std::fputs(usage, stdout) < 0;
        return Play(options);
    } catch (const std::logic_error& error) {   // invalid argument or number
        std::fprintf(stderr, "%s\n%s", error.what(), usage);
        return 2;
    }
}
