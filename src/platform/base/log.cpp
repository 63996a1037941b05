#include "platform/base/log.h"

#include <algorithm>
#include <cstdio>
#include <deque>

namespace engine {

namespace {

constexpr size_t remembered = 1000;
int faults = 0;
std::deque<std::string> texts;   // of the newest

}   // namespace

void Log(std::string_view text) { std::printf("%.*s\n", static_cast<int>(text.size()), text.data()); }

void LogFault(std::string_view text) {
    ++faults;
    texts.emplace_back(text);
    if (texts.size() > remembered) texts.pop_front();
    std::fprintf(stderr, "Fault: %.*s\n", static_cast<int>(text.size()), text.data());
}

int FaultCount() { return faults; }

const std::string& LastFault() {
    static const std::string none;
    return texts.empty() ? none : texts.back();
}

std::vector<std::string> FaultsAfter(int count) {
    size_t newer = std::min(static_cast<size_t>(faults - count), texts.size());
    return {texts.end() - static_cast<ptrdiff_t>(newer), texts.end()};
}

}   // namespace engine
