#pragma once

#include <string>

// Quest counts and the daily gift's position, kept in the user-data tree. The game itself uses DataKeeper's records.
class DataPlayerRecord {
public:
    // Counts in DataKeeper too.
    static void SaveCountFinishQuest(const std::string& questMode, const std::string& quest);
    // -1 until the first finish, which is counted as 0.
    static int GetCountFinishQuest(const std::string& questMode, const std::string& quest);

    static void SetDayDailyGift(int day);
    static int GetCurDayDailyGift();   // -1 if never set
    static void SetTimeReceivedDailyGift();
    // True if no gift was received in the last 24 hours.
    static bool CheckExpireDailyGift();
};
