#pragma once

#include "platform/scene/component.h"

// Small helpers that developers add to a scene or a button. None of them affects gameplay.

// A button that opens a scene or a web page.
class OnClickLoadSomething : public Component {
public:
    enum class ResourceTypeOption : uint8_t { Scene, Web };
    void OnClick();

private:
    ResourceTypeOption ResourceTypeToLoad = ResourceTypeOption::Scene;
    std::string ResourceToLoad;
    METHODS(OnClick)
    PROPERTIES(Component, ResourceTypeToLoad, ResourceToLoad)
};

// Exports all languages as one CSV sheet for translators.
class ConvertLanguage : public Component {
public:
    static std::string MakeSheet();
    void Fix();

    METHODS(Fix)
    PROPERTIES(Component)
};

// Logs examples of time formatting and price parsing.
class TestCode : public Component {
public:
    static std::string formatDateTime(int64_t milliseconds);   // Unix time to local time, "03/14/2024 09:05"
    static std::string FormatClock(int seconds);               // "12:34", empty for 0
    void SendEmail();
    void TestRegex();

    void Start() override;
    METHODS(SendEmail, TestRegex)
    PROPERTIES(Component)
};

// Downloads an image on start and logs the start and end times.
class DetectInternetSpeed : public Component {
public:
    void Start() override { StartCoroutine(Download()); }

private:
    Coroutine Download();
    PROPERTIES(Component)
};
