#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// A system notification, shown while the player is away.
struct LocalNotification {
    int id = 0;
    std::string title, text;
    int64_t time = 0;   // Clock::Seconds() at which it is due
    int interval = 0;   // repeat interval, s; 0: once
};

// Schedules local notifications. Desktops can't schedule them, so there they appear only while the game is running in
// the background.
class LocalNotifications {
public:
    static void Schedule(const LocalNotification& notification);   // replaces any with the same id
    static void CancelAll();
    static const std::vector<LocalNotification>& Scheduled();

    // Shows the notifications that are due. Called once per frame.
    static void ShowDue();
};

// Test hook: replaces the system's notification service.
inline std::function<void(const LocalNotification& notification)> notificationHandler;

}   // namespace engine
