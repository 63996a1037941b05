/*
 * Edits the save through a form of text fields. ApplyButton reads and empties each field and
 * writes its value through the DataKeeper; a field without a usable number changes nothing. The
 * level field is also corrected while it is being edited. LoadButton hides the panel and passes
 * control to the action from SetLoadCallBack.
 */
#include "game/screens/developer/config_test_panel.h"

#include <sstream>

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/ui/create_toast_message.h"
#include "game/ui/screen_preview.h"

namespace {

std::string TakeText(InputField& field) {
    std::string text = field.Value();
    field.Set("");
    return text;
}

// Reads the number at the start of the text: "12abc" gives 12, while "", "abc", "-5" and a number
// too large for an int give nothing.
std::optional<int> ParseAmount(const std::string& text) {
    int amount = 0;
    return std::istringstream(text) >> amount && amount >= 0 ? std::optional(amount) : std::nullopt;
}

std::optional<int> TakeAmount(InputField& field) { return ParseAmount(TakeText(field)); }

}   // namespace

void ConfigTestPanel::Start() {
    levelUnlockIF->onChange = [this](const std::string&) { OnLevelUnlockIFValueChange(); };
}

void ConfigTestPanel::OnLevelUnlockIFValueChange() {
    // Typing 0 turns into 1, and a number above Static::maxLevel turns into that limit. An empty
    // field isn't a number and stays empty, so the text can be deleted and typed anew.
    if (auto level = ParseAmount(levelUnlockIF->Value()))
        levelUnlockIF->Set(std::to_string(std::clamp(*level, 1, Static::maxLevel)));
}

void ConfigTestPanel::ApplyButton() {
    DataKeeper& keeper = Save();
    // The field holds the wanted total but AddGold takes a change: 500 typed with 120 owned adds
    // 380, and 100 typed adds -20. Crystals and training cards work the same way.
    if (auto gold = TakeAmount(*goldIF)) keeper.AddGold(*gold - keeper.Gold());
    if (auto crystals = TakeAmount(*crystalIF)) keeper.AddCrystal(*crystals - keeper.Crystal());
    if (auto level = TakeAmount(*levelUnlockIF)) {
        keeper.SetCurrentPlayProgress(keeper.GetLevelMaxCurrent(false));   // drops a level that was tried but not won
        keeper.SetCurrentPlayProgress(std::min(*level, Static::maxLevel));
        keeper.SetCurrentLevelUnlock(std::min(*level, Static::maxLevel));
    }
    std::istringstream ids(TakeText(*shipUnlockIF));
    // The ids are separated by commas, with spaces allowed before a number. "2, 5,x" unlocks ships
    // 2 and 5 and skips the x, as it skips an id of ShipCount or above.
    for (std::string word; std::getline(ids, word, ',');) {
        if (auto id = ParseAmount(word); id && *id < Craft::ShipCount()) keeper.AddUnlockShip(*id, SHIP_NAME{*id});
    }
    if (auto cards = TakeAmount(*pilotCardIF)) keeper.EarnTrainingCard(*cards - keeper.TrainingCardAmount());
    // One number serves for the pieces of every ship, and it is set as the quantity, not added to
    // it.
    if (auto pieces = TakeAmount(*allPieceIF)) {
        for (int id = 0; id < Craft::ShipCount(); ++id)
            keeper.SetItemQuantity(EnumName(Craft::Ship(id).piece), *pieces);
    }
    if (auto parts = TakeAmount(*allDronePieceIF)) {
        for (int id = 0; id < Craft::DroneCount(); ++id)
            keeper.SetItemQuantity(EnumName(Craft::Drone(id).piece), *parts);
    }
    CreateToastMessage::Instance().ShowMessage("Applied", 1.5f, ToastKind::Info);
}

void ConfigTestPanel::ClearButton() { GameData::Instance()->ClearUserData(); }

void ConfigTestPanel::LoadButton() {
    GetNode()->SetActive(false);
    // The member is emptied before the action runs, so another press can't start the load twice.
    if (loadAction) std::exchange(loadAction, nullptr)();
}

COMPONENT(ConfigTestPanel)

static const Node* PreviewPanel() { return Instantiate("UI/Start/ConfigTestPanel", Scene::Find("UICanvas")); }

SCREEN_PREVIEW(.name = "developer_data", .open = PreviewPanel)
