#pragma once

#include <string>
#include <string_view>

// What happens goes to the console; faults are counted too, so that a test of all content can fail by them.
void Log(std::string_view text);
void LogFault(std::string_view text);

int FaultCount();
// The newest fault's text, empty if there was none.
const std::string& LastFault();
