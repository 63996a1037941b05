#include "platform/base/log.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <deque>

namespace engine {

namespace {

constexpr size_t maxStoredErrors = 1000;
LogLevel minLevel = LogLevel::Info;
bool showsTimes = false;
int errorCount = 0;
std::deque<std::string> recentErrors;

std::string Prefix() {
    if (!showsTimes) return "";
    const std::time_t now = std::time(nullptr);
    char text[32];
    std::strftime(text, sizeof text, "%F %T UTC  ", std::gmtime(&now));
    return text;
}

void Print(LogLevel level, std::string_view message) {
    if (level >= minLevel) std::printf("%s%.*s\n", Prefix().c_str(), static_cast<int>(message.size()), message.data());
}

}   // namespace

void SetLogLevel(LogLevel level) { minLevel = level; }

void ShowLogTimes() { showsTimes = true; }

void LogDebug(std::string_view message) { Print(LogLevel::Debug, message); }

void Log(std::string_view message) { Print(LogLevel::Info, message); }

void LogError(std::string_view message) {
    ++errorCount;
    recentErrors.emplace_back(message);
    if (recentErrors.size() > maxStoredErrors) recentErrors.pop_front();
    std::fprintf(stderr, "%sError: %.*s\n", Prefix().c_str(), static_cast<int>(message.size()), message.data());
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
