#pragma once

#include "game/pvp/duel_stake.h"

// One of the computer pilots, who step in when no player is found.
struct ComputerPilot {
    std::string nameFake, urlAvatarFake, idFake;
    int radioAI = 0;   // strength, in percent
    std::string country;
    RECORD(nameFake, urlAvatarFake, idFake, radioAI, country)
};

// The entries and the computer pilots of Data/pvp.json.
struct DuelConfig {
    std::vector<PvPEntryButtonInfo> entryButton;
    std::vector<ComputerPilot> simulatedOpponents;   // weakest first
    RECORD(entryButton, simulatedOpponents)

    static const DuelConfig& Instance();
};
