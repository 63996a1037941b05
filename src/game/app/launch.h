#pragma once

#include <optional>
#include <string>

#include "backend/server_address.h"
#include "game/data/names.h"
#include "game/ui/screen_preview.h"
#include "platform/app/application.h"

// What the command line asks for.
struct Launch {
    std::optional<int> level;
    int wave = 1;
    bool isHard = false;
    std::optional<std::string> fight;
    std::optional<SHIP_NAME> ship;
    int form = 1;
    std::optional<int> duelEntry;
    std::optional<std::string> scene;
    const ScreenPreview* screen = nullptr;
    std::optional<int> language;
    bool isFresh = false;
    bool changesServer = false;
    std::optional<backend::ServerAddress> server;   // none is the embedded service
    ScriptedRun script;
    std::optional<std::string> printout;   // printed instead of playing
};

// Throws std::invalid_argument. Options that change a global setting, such as --size and --seed, take effect at once.
Launch ParseLaunch(int argc, char** argv);

std::string Usage();
