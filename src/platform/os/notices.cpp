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
pid_t messenger = 0;   // that still brings the last one to the desktop's service

void Show(const Notice& notice) {
    if (noticeShower) return noticeShower(notice);
    // No shell: the texts are arguments, and none of them is an option.
    const char* words[] = {"notify-send", "--app-name=Skyrovant", "--hint=string:sound-name:message-new-instant",
                           "--",          notice.title.c_str(),   notice.text.c_str(),
                           nullptr};
    int fault = posix_spawnp(&messenger, words[0], nullptr, nullptr, const_cast<char**>(words), environ);
    if (fault != 0) Log("no service here shows notices: " + notice.text);
}

}   // namespace

void Notices::Schedule(const Notice& notice) {
    std::erase_if(scheduled, [&](const Notice& other) { return other.id == notice.id; });
    scheduled.push_back(notice);
}

void Notices::CancelAll() { scheduled.clear(); }

const std::vector<Notice>& Notices::Scheduled() { return scheduled; }

void Notices::ShowDue() {
    if (messenger > 0 && waitpid(messenger, nullptr, WNOHANG) != 0) messenger = 0;
    if (scheduled.empty()) return;
    int now = Clock::Seconds();
    for (Notice& notice : scheduled) {
        if (notice.at > now) continue;
        Show(notice);
        // Those that were missed while the device slept don't all come at once.
        while (notice.every > 0 && notice.at <= now) notice.at += notice.every;
    }
    std::erase_if(scheduled, [&](const Notice& notice) { return notice.at <= now; });
}

}   // namespace engine
