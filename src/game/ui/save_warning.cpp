#include "game/ui/save_warning.h"

#include "game/ui/fader_scene.h"

#include "game/core/ui_localization.h"
#include "game/services/upcalls.h"
#include "game/ui/popup_manager.h"
#include "game/ui/screen_preview.h"
#include "platform/io/save_files.h"

namespace {

constexpr float pollInterval = 1;    // s
constexpr float toastDuration = 5;   // s

const char* TextKeyFor(SaveProblem problem) {
    switch (problem) {
        case SaveProblem::NotSaving: return "txt_save_not_saving";
        case SaveProblem::Recovered: return "txt_save_recovered";
        case SaveProblem::Lost: return "txt_save_lost";
    }
    return "";
}

void ShowPopup(SaveProblem problem) { PopupManager::Instance().Show("lb_inform", TextKeyFor(problem)); }

bool IsStarting() { return Scene::SceneName() == "StartingScene"; }
bool CanShowPopup() { return FaderScene::IsAtHome() && !PopupManager::IsShowing(); }

}   // namespace

// A popup must not cover a running battle, so there a toast comes first and the popup waits for the home screen.
Coroutine SaveWarning::Watch() {
    while (true) {
        co_await RealSeconds{pollInterval};
        if (IsStarting()) continue;
        std::optional<SaveProblem> problem = SaveFiles::TakeProblem();
        if (!problem) continue;
        if (!FaderScene::IsAtHome())
            upcall::showToast(UILocalization::GetLocalizedValue(TextKeyFor(*problem)), toastDuration);
        co_await Until{CanShowPopup};
        ShowPopup(*problem);
    }
}

COMPONENT(SaveWarning)

SCREEN_PREVIEW(
        .name = "save_warning", .open = []() -> const Node* {
            ShowPopup(SaveProblem::NotSaving);
            return PopupManager::Instance().GetNode();
        })
