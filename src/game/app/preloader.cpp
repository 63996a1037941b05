#include <chrono>
#include <deque>

#include "game/core/ui_localization.h"
#include "game/services/online/flag_manager.h"
#include "platform/animation/state_machine.h"
#include "platform/graphics/glyphs.h"
#include "platform/graphics/text.h"
#include "platform/graphics/window.h"
#include "platform/io/resources.h"

using Localization::LocalizationManager;

namespace {

constexpr std::chrono::milliseconds timePerFrame(4);

// Fills the caches of glyph metrics, kerning and distance fields.
void PrepareText(const std::string& text, Typeface typeface) {
    for (bool capitals : {false, true})
        Glyphs::Prepare(TextLayout(text, {.typeface = typeface, .capitals = capitals}).PlacedGlyphs());
}

}   // namespace

// Loads what the first use of a screen or an enemy would otherwise wait for. It starts behind the splash screen and
// takes a little of each frame; nothing depends on its progress.
class Preloader : public SceneSingleton<Preloader> {
public:
    void OnCreate() override { KeepFirstInstance(); }

    void Start() override {
        if (!Window::IsOpen()) return;
        FlagManager::Instance().LoadSheet();   // too long for a job, but the screen is still white
        for (const char* folder : {"Scenes", "UI", "Prefabs"})
            AddFiles(folder, [](std::string_view path) { Prefab::Load(path); });
        AddFiles("Animations", [](std::string_view path) { StateMachine::Load(path.substr(path.find('/') + 1)); });
        AddTexts();
        LocalizationManager::Instance().AddLanguageListener(*this, [this] { AddTexts(); });
    }

    void Update() override {
        const auto end = std::chrono::steady_clock::now() + timePerFrame;
        for (; !jobs.empty() && std::chrono::steady_clock::now() < end; jobs.pop_front()) jobs.front()();
    }

private:
    // `load` gets each JSON file's path without the extension.
    void AddFiles(std::string_view folder, void (*load)(std::string_view)) {
        for (const std::string& file : ListResources(folder)) {
            if (file.ends_with(".json")) jobs.emplace_back([=] { load(file.substr(0, file.rfind('.'))); });
        }
    }

    void AddTexts() {
        for (Typeface typeface : {Typeface::Display, Typeface::Bold, Typeface::Regular}) {
            jobs.emplace_back([=] { PrepareText("한국어 日本語 Русский", typeface); });   // opens the fallback fonts
            for (char character = '!'; character <= '~'; ++character)
                jobs.emplace_back([=] { PrepareText({character}, typeface); });
        }
        for (const auto& entry : LocalizationManager::Instance().LocalizedItem()) {
            jobs.emplace_back([key = entry.first] {
                Text styled;
                const std::string text = UILocalization::GetLocalizedValue(key, &styled);
                PrepareText(text, styled.typeface);
            });
        }
    }

    std::deque<std::function<void()>> jobs;
    PROPERTIES(SceneSingleton)
};
COMPONENT(Preloader)
