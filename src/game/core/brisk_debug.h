#pragma once

#include "platform/scene/component.h"

// Writes to the log and, where a template switches that on, also onto the screen: on a phone nobody sees the log.
class BriskDebug : public Component {
public:
    static BriskDebug& Instance();

    void LogMessage(const std::string& message, bool error) { LogMessage(message, false, error); }
    void LogMessage(const std::string& message, bool clearScreen, bool error);

    bool enableLog = false;
    std::string logMessage;   // what stands on the screen

    void Created() override { mInstance = this; }

private:
    void Show();

    static inline Ref<BriskDebug> mInstance;
    int lineCount = 0;
    Ref<Text> label;
    AUTHORED(Component, enableLog)
};
