/*
 * Prints text to the console through stdio; for faults it also keeps a running count and the
 * latest text, which the getters read back.
 */
#include "platform/log.h"

#include <cstdio>

namespace {

int faults = 0;
std::string lastFault;

}   // namespace

void Log(std::string_view text) { std::printf("%.*s\n", static_cast<int>(text.size()), text.data()); }

void LogFault(std::string_view text) {
    ++faults;
    lastFault = text;
    std::fprintf(stderr, "Fault: %.*s\n", static_cast<int>(text.size()), text.data());
}

int FaultCount() { return faults; }

const std::string& LastFault() { return lastFault; }
