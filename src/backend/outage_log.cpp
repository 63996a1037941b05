#include "backend/outage_log.h"

#include <algorithm>

#include "platform/base/log.h"

namespace backend {

constexpr double quietTime = 60, repeatInterval = 3600;   // s

void OutageLog::Report(const std::string& failure, double now) {
    if (now >= std::min(endsAt, nextLine)) {
        engine::LogError(failure);
        nextLine = now + repeatInterval;
    }
    endsAt = now + quietTime;
}

}   // namespace backend
