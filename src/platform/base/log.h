#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Logs to the console. Errors are also counted, so that tests can fail on them.
void Log(std::string_view message);
void LogFault(std::string_view message);

int FaultCount();
// The latest error message, or an empty string.
const std::string& LastFault();
// The errors logged since ErrorCount() returned `count`. Only the latest 1000 are stored.
std::vector<std::string> FaultsAfter(int count);

}   // namespace engine
