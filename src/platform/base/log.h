#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What happens goes to the console; faults are counted too, so that a test of all content can fail by them.
void Log(std::string_view text);
void LogFault(std::string_view text);

int FaultCount();
// The newest fault's text, empty if there was none.
const std::string& LastFault();
// Those that came after so many; only the newest thousand are remembered.
std::vector<std::string> FaultsAfter(int count);

}   // namespace engine
