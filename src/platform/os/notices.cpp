#include "platform/os/notices.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/log.h"

extern char** environ;

namespace engine {

namespace {

std::vector<Notice> scheduled;
pid_t notifierPid = 0;   // the latest notify-send process, until it is reaped

void Show(const Notice& notification) {
    if (noticeShower) return noticeShower(notification);
    // No shell is involved, and "--" keeps the title and text from being parsed as options.
    const char* arguments[] = {
        "notify-send", "--app-name=Skyrovant",     "--hint=string:sound-name:message-new-instant",
        "--",          notification.title.c_str(), notification.text.c_str(),
        nullptr};
    int error = posix_spawnp(&notifierPid, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ);
    if (error != 0) Log("cannot show notification: " + notification.text);
}

}   // namespace

void Notices::Schedule(const Notice& notification) {
    std::erase_if(scheduled, [&](const Notice& other) { return other.id == notification.id; });
    scheduled.push_back(notification);
}

void Notices::CancelAll() { scheduled.clear(); }

const std::vector<Notice>& Notices::Scheduled() { return scheduled; }

void Notices::ShowDue() {
    if (notifierPid > 0 && waitpid(notifierPid, nullptr, WNOHANG) != 0) notifierPid = 0;
    if (scheduled.empty()) return;
    int now = Clock::Seconds();
    for (Notice& notification : scheduled) {
        if (notification.at > now) continue;
        Show(notification);
        // Skip repeats that were missed while the device was asleep.
        while (notification.every > 0 && notification.at <= now) notification.at += notification.every;
    }
    std::erase_if(scheduled, [&](const Notice& notification) { return notification.at <= now; });
}

}   // namespace engine
