#pragma once

#include "game/services/online/save_compare.h"
#include "game/ui/answers_back.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

enum class PopupType { Inform, Confirm };   // one answer, or two

// A message over any scene, and the choice between the save of this device and the one online. It is made when it is
// first asked for and stays for as long as the game runs.
//
//     PopupManager::Instance().Show("lb_inform", "lb_require_update", PopupType::Confirm, "btn_update", "btn_later",
//                                   [](bool yes) { ... });
class PopupManager : public Component, public AnswersBack {
public:
    static PopupManager& Instance();

    // Title and content are keys when the content is one, plain texts otherwise; labels each for itself, "OK" when
    // empty. The action gets true for OK. What is replaced before it was answered never answers.
    void Show(const std::string& title, const std::string& content, PopupType popupType = PopupType::Inform,
              const std::string& okText = {}, const std::string& cancelText = {},
              std::function<void(bool)> action = {});
    void ClosePopup();
    // True: the old save, from online, is to be used.
    void ShowSaveFileCompare(const SaveCompare& currentSave, const SaveCompare& oldSave,
                             std::function<void(bool)> action);
    void ShowIndicator(bool show);

    bool Back() override;   // does what the quieter answer does

private:
    void Open(Node* popupToShow);
    void FitHeight();
    void Answer(bool yes);
    void OkOnClick() { Answer(true); }
    void CancelOnClick() { Answer(false); }
    static void SetButtonSaveText(Node& buttonTrans, const SaveCompare& compare);
    void LocalSaveOnClick() { Start(TakeSave(false)); }
    void ServerSaveOnClick() { Start(TakeSave(true)); }
    Routine TakeSave(bool server);

    static inline Ref<PopupManager> instance;
    std::function<void(bool)> action;
    Node *panel = nullptr, *normalPopup = nullptr, *saveComparePopup = nullptr, *indicator = nullptr;
    Node *popup = nullptr, *body = nullptr;   // the message's frame, and the room of its text
    Text *titleT = nullptr, *contentT = nullptr, *okT = nullptr, *cancelT = nullptr;
    Button *okButton = nullptr, *cancelButton = nullptr;
    Node *localSave = nullptr, *serverSave = nullptr;
    float minHeight = 360, maxHeight = 700;
    CALLED(OkOnClick, CancelOnClick, LocalSaveOnClick, ServerSaveOnClick)
    AUTHORED(Component, panel, normalPopup, saveComparePopup, indicator, popup, body, titleT, contentT, okT, cancelT,
             okButton, cancelButton, localSave, serverSave, minHeight, maxHeight)
};
