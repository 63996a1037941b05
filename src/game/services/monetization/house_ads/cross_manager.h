#pragma once

#include "game/core/singleton.h"
#include "game/services/monetization/house_ads/ad_picture.h"

// One row of the more-games spreadsheet.
struct MoregameInfor {
    // The game in slots of one size.
    struct Icon {
        std::string link;
        bool isAllowed = false;
        bool isUsed = false;   // a slot shows it now
    };

    std::string package;
    Icon small, full;

    Icon& IconOf(bool isFull) { return isFull ? full : small; }
};

// Loads the list of our other games once per run and deals them to the icon slots, so that none is shown twice.
class CrossManager : public SceneSingleton<CrossManager> {
public:
    bool IsMoregameLoaded() const { return isMoregameLoaded; }

    // Reserves the first game that is free, allowed in this size and not installed.
    std::optional<MoregameInfor> GetGame(bool isFull);
    void UnUseGame(const std::string& package);
    // Sets the counter that has to reach the spreadsheet's threshold if `isCheckCondition` is set.
    void SetCondition(int value);

    // Loads an icon. Its file is named after the package and never expires.
    static Coroutine GetTexture(MoregameInfor game, bool isFull, OnAdPicture onPicture);

    void OnCreate() override;

private:
    Coroutine LoadGoogleSheet();
    bool ReadRow(const std::vector<std::string>& cells);

    std::vector<MoregameInfor> Moregames;
    int valueCondition = 0;
    bool isMoregameLoaded = false;

    std::string AndroidSheetId, GridIdSmall = "0";
    bool isCheckCondition = false;
    std::string keyCheck;   // the counter's preference
    PROPERTIES(SceneSingleton, AndroidSheetId, GridIdSmall, isCheckCondition, keyCheck)
};
