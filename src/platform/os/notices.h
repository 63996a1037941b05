#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// A message that the device shows while nobody plays.
struct Notice {
    int id = 0;
    std::string title, text;
    int64_t at = 0;   // on the calendar clock, s
    int every = 0;    // s; 0: once
};

// The device's notices. A desktop has a service that shows one at once but none that waits for its time, so there they
// come while the game stands in the background.
class Notices {
public:
    static void Schedule(const Notice& notice);   // in place of an earlier one with its id
    static void CancelAll();
    static const std::vector<Notice>& Scheduled();

    // Shows those whose time has come; called once a frame.
    static void ShowDue();
};

// What tests have for the device's screen.
inline std::function<void(const Notice& notice)> noticeShower;

}   // namespace engine
