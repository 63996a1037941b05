#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/data/names.h"

// A ship or a drone as the hangar sees it: its tables and the player's progress in one snapshot.
struct Craft {
    static int ShipCount();
    static int DroneCount();
    static Craft Ship(int id);
    static Craft Drone(int id);
    static std::optional<Craft> MadeFrom(ITEM_NAME piece);   // a ship's piece or a drone's part
    // Whether a ship's piece or a drone's part is of no more use, as its craft has its last form.
    static bool IsSpare(ITEM_NAME piece);
    static std::string RankName(int form);   // "C", "B", "A" or "S"
    static int GetGoldRequireUpgradeDrone(int level);

    bool IsTopLevel() const { return level >= levelCap; }
    bool IsLastForm() const { return isOwned && form + 1 >= FormCount(); }
    bool CanAdvance() const { return !IsLastForm() && pieces >= pieceCost; }   // can be unlocked or evolved
    int FormCount() const { return static_cast<int>(portraits.size()); }
    const std::string& Portrait() const { return portraits[std::min(form, FormCount() - 1)]; }
    std::string RarityName() const;   // "starter", "rare" or "epic", as in sprite names and text keys

    bool isDrone = false;
    std::string name;
    SHIP_RARITY rarity = SHIP_RARITY::COMMON;
    std::vector<std::string> portraits;   // by form
    std::string pilot;                    // sprite; empty for a drone
    std::string descriptionKey;           // followed by the form, from 1
    ITEM_NAME piece = ITEM_NAME::NONE_ITEM;

    bool isOwned = false;
    bool isFlown = false;   // into the next battle
    int form = 0;           // from 0
    int level = 0, levelCap = 0;
    int power = 0, powerGain = 0;    // the gain of the next level
    int goldCost = 0;                // of the next level
    int pieces = 0, pieceCost = 0;   // held, and needed to unlock or evolve
};
