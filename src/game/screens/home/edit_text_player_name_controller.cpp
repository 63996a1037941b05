#include "game/screens/home/edit_text_player_name_controller.h"

#include "game/data/game_data.h"
#include "game/services/online/fb_manager.h"

void EditTextPlayerNameController::OnCreate() {
    nameInputField = GetNode()->Get<InputField>();
    nameInputField->onEndTyping = [this](const std::string& typed) { LockInput(typed); };
}

void EditTextPlayerNameController::OnEnable() {
    playerNameDataKeeper = Save().GetPlayerFbName();
    nameInputField->Set(playerNameDataKeeper);
    if (playerNameDataKeeper.empty() && FBManager::isLoggedIn()) SetUserName();
}

void EditTextPlayerNameController::SetUserName() {
    Ref<EditTextPlayerNameController> self = this;
    auto onName = [self](const std::string& name) {
        if (!self || self->nameInputField->IsTyping()) return;
        self->nameInputField->Set(name);
        self->LockInput(name);
    };
    FBManager::Instance().GetUserName(onName, false);
}

// An empty name restores the previous one.
void EditTextPlayerNameController::LockInput(const std::string& typed) {
    if (typed.empty()) return nameInputField->Set(playerNameDataKeeper);
    if (typed == playerNameDataKeeper) return;
    playerNameDataKeeper = typed;
    Save().SetPlayerFbName(typed);
}

COMPONENT(EditTextPlayerNameController)
