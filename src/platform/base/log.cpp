#include "platform/base/log.h"

#include <algorithm>
#include <cstdio>
#include <deque>

namespace engine {

namespace {

constexpr size_t maxStoredErrors = 1000;
LogLevel minLevel = LogLevel::Info;
int errorCount = 0;
std::deque<std::string> recentErrors;

void Print(LogLevel level, std::string_view message) {
    if (level >= minLevel) std::printf("%.*s\n", static_cast<int>(message.size()), message.data());
}

}   // namespace

void SetLogLevel(LogLevel level) { minLevel = level; }

void LogDebug(std::string_view message) { Print(LogLevel::Debug, message); }

void Log(std::string_view message) { Print(LogLevel::Info, message); }

void LogError(std::string_view message) {
    ++errorCount;
    recentErrors.emplace_back(message);
    if (recentErrors.size() > maxStoredErrors) recentErrors.pop_front();
    std::fprintf(stderr, "Error: %.*s\n", static_cast<int>(message.size()), message.data());
}

int ErrorCount() { return errorCount; }

const std::string& LastError() {
    static const std::string empty;
    return recentErrors.empty() ? empty : recentErrors.back();
}

std::vector<std::string> ErrorsAfter(int count) {
    size_t newer = std::min(static_cast<size_t>(errorCount - count), recentErrors.size());
    return {recentErrors.end() - static_cast<std::ptrdiff_t>(newer), recentErrors.end()};
}

}   // namespace engine
