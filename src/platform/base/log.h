#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { Debug, Info, Error };
// Messages below this level are not printed. The default is Info.
void SetLogLevel(LogLevel level);
// From now on each line starts with the time, in UTC.
void ShowLogTimes();

// Logs to the console. Errors are also counted, so that tests can fail on them.
void LogDebug(std::string_view message);
void Log(std::string_view message);
void LogError(std::string_view message);

int ErrorCount();
// The latest error message, or an empty string.
const std::string& LastError();
// The errors logged since ErrorCount() returned `count`. Only the latest 1000 are stored.
std::vector<std::string> ErrorsAfter(int count);

}   // namespace engine
