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
  --level N         begins with a battle, at this level of the campaign
  --scene NAME      begins with this scene
  --fresh           as a new player, of whom nothing is kept
  --frames N        runs so many frames as fast as it can, then leaves
  --finger SCRIPT   meanwhile: "1:0,-3 2.5:1.5,-3 4:up" (seconds:x,y), or "weave"
  --picture FILE    saves the last frame as PNG; SDL_VIDEODRIVER=offscreen needs no screen
  --every N         and one after each so many frames
  --seed N          the same chance each time
  --components [part of a name]   tells what templates can be made of
)";

// Each word that begins with -- and the one behind it, if that is its value.
std::map<std::string, std::string> ReadOptions(int count, char** words) {
    std::map<std::string, std::string> options;
    for (int index = 1; index < count; ++index) {
        std::string name = words[index];
        if (!name.starts_with("--")) throw std::invalid_argument("what is " + name + "?");
        bool hasValue = index + 1 < count && !std::string_view(words[index + 1]).starts_with("--");
        options[name.substr(2)] = hasValue ? words[++index] : "";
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
        Random::rules = Random(std::stoull(options["seed"]));
        Random::looks = Random(std::stoull(options["seed"]) + 1);
    }
    ScriptedRun script{.picture = options["picture"], .finger = ScriptedRun::ReadFinger(options["finger"])};
    if (options.contains("frames")) script.frames = std::stoi(options["frames"]);
    if (options.contains("every")) script.every = std::stoi(options["every"]);

    // The first scene prepares the data itself; whoever begins elsewhere finds them ready.
    std::string scene = options.contains("scene") ? options["scene"] : "StartingScene";
    if (options.contains("scene") || options.contains("level")) MakeManagers();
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

int main(int count, char** words) {
    try {
        std::map<std::string, std::string> options = ReadOptions(count, words);
        if (options.contains("components"))
            return std::fputs(DescribeComponents(options["components"]).c_str(), stdout) < 0;
        if (options.contains("help")) return std::fputs(usage, stdout) < 0;
        return Play(options);
    } catch (const std::logic_error& fault) {   // a word or number that can't be read
        std::fprintf(stderr, "%s\n%s", fault.what(), usage);
        return 2;
    }
}
