#pragma once

#include "platform/scene/component.h"

// Writes to the log and, if enableLog is set, to the screen too, since the log isn't visible on a phone.
class BriskDebug : public Component {
public:
    static BriskDebug& Instance();

    void LogMessage(const std::string& message, bool error) { LogMessage(message, false, error); }
    void LogMessage(const std::string& message, bool clearScreen, bool error);

    bool enableLog = false;
    std::string logMessage;   // the text currently on screen

    void OnCreate() override { mInstance = this; }

private:
    void Show();

    static inline Ref<BriskDebug> mInstance;
    int lineCount = 0;
    Ref<Text> label;
    PROPERTIES(Component, enableLog)
};
