#pragma once

#include "game/pvp/duel_stake.h"
#include "game/pvp/league.h"

// One of the computer pilots, who step in when no player is found.
struct ComputerPilot {
    std::string nameFake, urlAvatarFake, idFake;
    int radioAI = 0;   // strength, in percent
    RECORD(nameFake, urlAvatarFake, idFake, radioAI)
};

// Data/pvp.json: the league ladder, the entries and the computer pilots.
struct DuelConfig : PvPRankingDatabase {
    std::vector<PvPEntryButtonInfo> entryButton;
    std::vector<ComputerPilot> simulatedOpponents;   // weakest first
    RECORD_OF(PvPRankingDatabase, entryButton, simulatedOpponents)

    static const DuelConfig& Instance();
};
