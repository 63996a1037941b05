/*
 * Holds notifications in an in-memory list and hands each one to a notify-send process once its
 * time comes. Schedule and CancelAll only edit the list. ShowDue does the rest on each call: it
 * reaps finished processes, shows what is due, moves repeats on and drops the others.
 */
#include "platform/os/local_notifications.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/base/settings.h"

extern char** environ;

namespace engine {

namespace {

std::vector<LocalNotification> scheduled;
std::vector<pid_t> notifiers;   // notify-send processes, until they are reaped

void Show(const LocalNotification& notification) {
    if (notificationHandler) return notificationHandler(notification);
    std::string appName = "--app-name=" + GetEngineSettings().title;
    // No shell is involved, and "--" keeps the title and text from being parsed as options.
    const char* arguments[] = {"notify-send",
                               appName.c_str(),
                               "--hint=string:sound-name:message-new-instant",
                               "--",
                               notification.title.c_str(),
                               notification.text.c_str(),
                               nullptr};
    pid_t notifier = 0;
    int error = posix_spawnp(&notifier, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ);
    if (error == 0) notifiers.push_back(notifier);
    else Log("cannot show notification: " + notification.text);
}

}   // namespace

void LocalNotifications::Schedule(const LocalNotification& notification) {
    std::erase_if(scheduled, [&](const LocalNotification& other) { return other.id == notification.id; });
    scheduled.push_back(notification);
}

void LocalNotifications::CancelAll() { scheduled.clear(); }

const std::vector<LocalNotification>& LocalNotifications::Scheduled() { return scheduled; }

void LocalNotifications::ShowDue() {
    // waitpid gives 0 while the process still runs, so a reaped process and an error both drop the
    // entry. This comes before the early return, so that processes are reaped even when nothing is
    // scheduled.
    std::erase_if(notifiers, [](pid_t notifier) { return waitpid(notifier, nullptr, WNOHANG) != 0; });
    if (scheduled.empty()) return;
    int now = Clock::Seconds();
    for (LocalNotification& notification : scheduled) {
        if (notification.time > now) continue;
        Show(notification);
        // Skip repeats that were missed while the device was asleep.
        while (notification.interval > 0 && notification.time <= now) notification.time += notification.interval;
    }
    // Repeats lie in the future by now, so this drops the one-time notifications just shown. With
    // now at 170, a 30 s repeat due at 100 was shown once and moved to 190.
    std::erase_if(scheduled, [&](const LocalNotification& notification) { return notification.time <= now; });
}

}   // namespace engine
