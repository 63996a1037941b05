/*
 * Prints messages to the console and keeps the latest errors in memory. Debug and info texts pass
 * through Print, which applies the minimum level; LogError writes to stderr regardless of it. Both
 * clean the text with Printable first. The state is plain globals without a lock.
 */
#include "platform/base/log.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <deque>

#include "platform/base/utf8.h"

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

// A message may quote others, who mustn't command the terminal. Only our own texts have several lines.
std::string Printable(std::string_view message, bool mayHaveLines) {
    std::string text;
    for (size_t offset = 0; offset < message.size();) {
        const size_t start = offset;
        // Undecodable bytes become 0, which counts as a control character and is therefore
        // replaced as well.
        const char32_t character = DecodeUtf8(message, offset).value_or(0);
        const bool isControl = character < U' ' || (character >= 0x7F && character < 0xA0);
        if (isControl && !(mayHaveLines && character == U'\n')) text += "\uFFFD";
        else text += message.substr(start, offset - start);
    }
    return text;
}

void Print(LogLevel level, std::string_view message) {
    if (level >= minLevel) std::printf("%s%s\n", Prefix().c_str(), Printable(message, true).c_str());
}

}   // namespace

void SetLogLevel(LogLevel level) { minLevel = level; }

void ShowLogTimes() { showsTimes = true; }

void LogDebug(std::string_view message) { Print(LogLevel::Debug, message); }

void Log(std::string_view message) { Print(LogLevel::Info, message); }

void LogError(std::string_view message) {
    ++errorCount;
    recentErrors.emplace_back(message);
    // Drops the oldest error, while errorCount keeps counting. ErrorsAfter relies on the two being
    // separate.
    if (recentErrors.size() > maxStoredErrors) recentErrors.pop_front();
    std::fprintf(stderr, "%sError: %s\n", Prefix().c_str(), Printable(message, false).c_str());
}

int ErrorCount() { return errorCount; }

const std::string& LastError() {
    // Static, so that the returned reference outlives the call.
    static const std::string empty;
    return recentErrors.empty() ? empty : recentErrors.back();
}

std::vector<std::string> ErrorsAfter(int count) {
    // With 8 errors counted and `count` 5, the last 3 are returned. After 1500 new errors, just
    // the 1000 stored ones are. `count` must not exceed errorCount, or the subtraction wraps to a
    // huge size.
    size_t newer = std::min(static_cast<size_t>(errorCount - count), recentErrors.size());
    return {recentErrors.end() - static_cast<std::ptrdiff_t>(newer), recentErrors.end()};
}

}   // namespace engine
