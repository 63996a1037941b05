#pragma once

#include "platform/scene/component.h"

// Small helpers that developers put into a scene or on a button. None changes the game.

// A button that opens a scene or a web page.
class OnClickLoadSomething : public Component {
public:
    enum class ResourceTypeOption : uint8_t { Scene, Web };
    void OnClick();

private:
    ResourceTypeOption ResourceTypeToLoad = ResourceTypeOption::Scene;
    std::string ResourceToLoad;
    CALLED(OnClick)
    AUTHORED(Component, ResourceTypeToLoad, ResourceToLoad)
};

// Makes one sheet of all languages, to be pasted into a table for translators.
class ConvertLanguage : public Component {
public:
    static std::string MakeSheet();
    void Fix();

    CALLED(Fix)
    AUTHORED(Component)
};

// Shows in the log how times and prices are read and written.
class TestCode : public Component {
public:
    static std::string formatDateTime(int64_t milliseconds);   // since 1970 in UTC; local, "03/14/2024 09:05"
    static std::string FormatClock(int seconds);               // "12:34", empty for 0
    void SendEmail();
    void TestRegex();

    void Started() override;
    CALLED(SendEmail, TestRegex)
    AUTHORED(Component)
};

// Downloads a picture when it starts, so that one can watch the connection.
class DetectInternetSpeed : public Component {
public:
    void Started() override { Start(Download()); }

private:
    Routine Download();
    AUTHORED(Component)
};
