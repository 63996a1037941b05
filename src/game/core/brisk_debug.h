#pragma once

#include "game/core/singleton.h"
#include "platform/engine.h"
#include "platform/scene/component.h"

// Writes to the log and, if enableLog is set, to the screen too, since the log isn't visible on a phone.
class BriskDebug : public TSingleton<BriskDebug> {
public:
    static BriskDebug* CreateSingleton();

    void LogMessage(const std::string& message, bool error) { LogMessage(message, false, error); }
    void LogMessage(const std::string& message, bool clearScreen, bool error);

    bool enableLog = false;
    std::string logMessage;   // the text currently on screen

private:
    void Show();

    int lineCount = 0;
    Ref<Text> label;
    PROPERTIES(TSingleton, enableLog)
};

// A log that discards its messages.
class LogManager {
public:
    static void Log(std::string_view /*message*/, int /*level*/) {}
};
