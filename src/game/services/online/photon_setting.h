#pragma once

// The duel's waiting times, in seconds.
struct PhotonSetting {
    static constexpr float Online_TimeOut_Disconnect = 30;   // in the background, until the room's connection ends
    static constexpr float Online_EstimateTime = 30;         // the search's count-down
    static constexpr float Online_TimeOut = 30;              // until the search gives up
};
