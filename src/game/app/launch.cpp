/*
 * Turns the command line into a Launch. One table of options serves both parsing and the help
 * text: each entry carries its name, argument, description and a handler that writes into the
 * Launch or changes a global setting. ParseLaunch runs the handlers first and then checks the
 * combinations, since an option can't know what follows it. Errors are thrown as
 * std::invalid_argument, which main prints together with the usage.
 */
#include "game/app/launch.h"

#include <stdexcept>

#include "game/app/managers.h"
#include "game/core/app_settings.h"
#include "game/core/localization_manager.h"
#include "game/data/static.h"
#include "platform/app/command_line.h"
#include "platform/graphics/window.h"
#include "platform/io/resources.h"
#include "platform/scene/describe.h"

namespace {

// The help text of --form repeats this number, so change both together.
constexpr int lastForm = 4;

// The pointer refers to an entry of the preview registry and is not owned by the Launch.
const ScreenPreview* ParseScreen(const std::string& name) {
    if (const ScreenPreview* preview = ScreenPreview::Find(name)) return preview;
    throw std::invalid_argument("unknown screen \"" + name + "\"; --screens lists the names");
}

std::string ListScreens() {
    std::string names;
    for (const ScreenPreview& preview : ScreenPreview::All()) names += preview.name + "\n";
    return names;
}

// Finds an enumerator by name, ignoring case, by trying the values from 0 to `last`. The enum must
// therefore be numbered without gaps, and `last` must be its highest value: an enumerator added
// behind it would be neither accepted nor listed. The names gathered on the way make up the error
// message.
template <class Enum>
Enum ParseEnum(const std::string& what, const std::string& name, Enum last) {
    std::string names;
    for (int value = 0; value <= static_cast<int>(last); ++value) {
        std::string candidate(EnumName(static_cast<Enum>(value)));
        if (FoldCase(candidate) == FoldCase(name)) return static_cast<Enum>(value);
        names += " " + candidate;
    }
    throw std::invalid_argument("unknown " + what + " \"" + name + "\"; choose from" + names);
}

int ParseLanguage(const std::string& name) {
    // Portuguese serves as the end of the search, so a language added after it has to take its
    // place here.
    return static_cast<int>(ParseEnum("language", name, Localization::LanguageSetting::Portuguese));
}

// Splits at the first lower-case x: "720x1280" gives 720 and 1280. The window settings change
// during parsing, before the rest of the command line has been checked.
void SetWindowSize(const std::string& size) {
    size_t separator = size.find('x');
    if (separator == std::string::npos)
        throw std::invalid_argument("expected a size like 720x1280, got \"" + size + "\"");
    Window::Resize(ParseInteger(size.substr(0, separator), 1), ParseInteger(size.substr(separator + 1), 1));
}

// The handlers hold a reference to `launch`, so the returned list must not be used after that
// object is gone.
std::vector<CommandLineOption> Options(Launch& launch) {
    using Value = const std::string&;
    // The fields are name, argument, help and handler. An empty argument marks a plain switch, and
    // square brackets mark an argument that may be left out.
    return {
        {"level", "N", "start in a battle at this campaign level",
         [&](Value value) { launch.level = ParseInteger(value, 1); }},
        {"wave", "N", "with --level: start at this wave", [&](Value value) { launch.wave = ParseInteger(value, 1); }},
        {"fight", "ENEMY", "start at the first wave with this boss, miniboss or other enemy",
         [&](Value value) { launch.fight = value; }},
        {"hard", "", "with --level or --fight: use the hard levels", [&](Value) { launch.isHard = true; }},
        {"ship", "NAME", "fly this ship, such as Valiant",
         [&](Value value) { launch.ship = ParseEnum<SHIP_NAME>("ship", value, SHIP_NAME::CRYO); }},
        {"form", "N", "the ship's form, from 1 to 4", [&](Value value) { launch.form = ParseInteger(value, 1); }},
        {"duel", "N", "log in and search for a duel with the Nth entry; 1 is free",
         [&](Value value) { launch.duelEntry = ParseInteger(value, 1); }},
        {"scene", "NAME", "start in this scene", [&](Value value) { launch.scene = value; }},
        {"screen", "NAME", "open this screen or popup, with a temporary save",
         [&](Value value) { launch.screen = ParseScreen(value); }},
        {"screens", "", "list the names for --screen", [&](Value) { launch.printout = ListScreens(); }},
        {"language", "NAME", "switch to this language, such as Russian",
         [&](Value value) { launch.language = ParseLanguage(value); }},
        {"size", "WxH", "window size in pixels; 720x1280 by default", SetWindowSize},
        {"fresh", "", "play as a new player with a temporary save", [&](Value) { launch.isFresh = true; }},
        {"server", "ADDRESS", "join the server that ./serve printed, from now on; \"local\" goes back to this device",
         [&](Value value) {
             // An empty `server` alone would be ambiguous: it stands for the embedded service, but
             // also for an option that wasn't given. This flag tells the two apart, so that
             // "local" can undo an earlier choice.
             launch.changesServer = true;
             if (value != "local") launch.server = backend::ServerAddress::Parse(value);
         }},
        {"frames", "N", "run N frames as fast as possible, then exit; fails if an error was logged",
         [&](Value value) { launch.script.frames = ParseInteger(value, 1); }},
        {"finger", "SCRIPT", R"(scripted touch input: "1:0,-3 2.5:1.5,-3 4:up" (seconds:x,y), or "weave")",
         [&](Value value) { launch.script.touchScript = ScriptedRun::ParseTouchScript(value); }},
        {"picture", "FILE", "save the last frame as a PNG; SDL_VIDEODRIVER=offscreen needs no display",
         [&](Value value) { launch.script.screenshot = value; }},
        {"every", "N", "also save a screenshot every N frames",
         [&](Value value) { launch.script.screenshotInterval = ParseInteger(value, 1); }},
        {"seed", "N", "seed the random number generators",
         [](Value value) { SeedRandomGenerators(ParseInteger<uint64_t>(value, 0)); }},
        {"test-panel", "", "show the developer panels at start-up, at home and in battles",
         [](Value) { Static::flags.inTesting = true; }},
        {"verbose", "", "print debug messages too", [](Value) { SetLogLevel(LogLevel::Debug); }},
        {"components", "[FILTER]", "list the components available to prefabs",
         [&](Value value) { launch.printout = DescribeComponents(value); }},
        {"version", "", "print the version",
         [&](Value) { launch.printout = "skyrovant " + AppSettings::Instance().version + "\n"; }},
        {"help", "", "print this help", [&](Value) { launch.printout = Usage(); }},
    };
}

}   // namespace

// The table can't be built without a Launch, so it gets a throwaway one; no handler runs while the
// options are described. This also lets the handler of --help call Usage without touching the
// Launch being parsed.
std::string Usage() {
    Launch unused;
    return "usage: skyrovant [options]\n" + DescribeOptions(Options(unused));
}

Launch ParseLaunch(int argc, char** argv) {
    Launch launch;
    ParseCommandLine(argc, argv, Options(launch));
    const ScriptedRun& script = launch.script;
    // Zero frames means normal play without an end, so there would be no last frame to save.
    if (script.frames == 0 && (!script.screenshot.empty() || !script.touchScript.empty())) {
        throw std::invalid_argument("--picture and --finger need --frames");
    }
    if (launch.form > lastForm) throw std::invalid_argument("--form: the last form is " + std::to_string(lastForm));
    if (launch.fight && launch.level) throw std::invalid_argument("--fight cannot be combined with --level");
    // Staged means that the battle is set up differently from plain play. Wave and form count from
    // 2 on, because 1 is their default: "--wave 1" alone passes as if it weren't there. A plain
    // --level isn't staged either and so keeps the player's own save.
    const bool isStaged = launch.fight || launch.isHard || launch.ship || launch.wave > 1 || launch.form > 1;
    if (isStaged && !launch.fight && !launch.level)
        throw std::invalid_argument("--wave, --hard, --ship and --form need --level or --fight");
    if (isStaged) launch.isFresh = true;   // the real save must not gain ships or skipped waves
    // A preview brings its own scene, which would compete with the one asked for here.
    if (launch.screen && (launch.scene || launch.level || launch.fight)) {
        throw std::invalid_argument("--screen cannot be combined with --scene or --level");
    }
    if (launch.screen) launch.isFresh = true;   // previews overwrite the player's progress
    return launch;
}
