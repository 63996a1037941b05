#include "game/screens/hangar/select_ship_drone_controller.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/screens/hangar/craft.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/button.h"

namespace {

constexpr int shipSlot = 0;
constexpr int noDrone = static_cast<int>(DRONE_NAME::Empty);

// The ship id or DRONE_NAME in a slot.
int ChoiceOf(int slot) {
    if (slot == shipSlot) return Save().CurrentSelectedShipId();
    const DroneI* drone = Save().DroneSelected(slot - 1);
    return drone ? static_cast<int>(drone->droneName) : noDrone;
}

void DrawChoice(Node& cell, int slot, int choice) {
    bool isEmpty = slot != shipSlot && choice == noDrone;
    cell.Child("Icon")->SetActive(!isEmpty);
    cell.Child("Empty")->SetActive(isEmpty);
    if (isEmpty) return cell.Get<Sprite>()->SetPicture("Menu/Parts/cell_empty");
    Craft craft = slot == shipSlot ? Craft::Ship(choice) : Craft::Drone(choice);
    cell.Get<Sprite>()->SetPicture("Menu/Parts/cell_" + craft.RarityName());
    cell.Child("Icon")->Get<Sprite>()->SetPicture(craft.Portrait());
}

}   // namespace

void SelectShipDroneController::BtChangeShipDrone(int slot) {
    slotSelectId = slot;
    title->text = UILocalization::GetLocalizedValue(slot == shipSlot ? "tit_select_ship" : "tit_select_drone");
    for (auto [choice, cell] : std::exchange(cells, {})) cell->Destroy();
    if (slot == shipSlot) ListShips();
    else ListDrones();
    ShowSlots();
    MarkCells();
}

void SelectShipDroneController::ListShips() {
    for (const ShipInfo& ship : Save().GetListShips()) {
        Node& cell = AddCell(ship.shipId, [this, id = ship.shipId] {
            Save().SetCurrentSelectedShipId(id);
            Save().RemoveNewShipUnlocked(id);
            if (callBackSelectShip) callBackSelectShip();
        });
        cell.Child("New")->SetActive(Save().IsNewShip(ship.shipId));
    }
}

void SelectShipDroneController::ListDrones() {
    auto add = [this](DRONE_NAME drone) {
        auto select = slotSelectId == 1 ? &DataKeeper::SelectDrone1 : &DataKeeper::SelectDrone2;
        AddCell(static_cast<int>(drone), [select, drone] { (Save().*select)(drone); });
    };
    for (const DroneI& drone : Save().GetListDrones()) add(drone.droneName);
    add(DRONE_NAME::Empty);
}

Node& SelectShipDroneController::AddCell(int choice, std::function<void()> choose) {
    Node* cell = cells[choice] = Instantiate("UI/Hangar/ChoiceCell", list);
    cell->name = std::to_string(choice);
    DrawChoice(*cell, slotSelectId, choice);
    cell->Get<Button>()->onTap = [this, cell, choice, choose = std::move(choose)] {
        if (choice == ChoiceOf(slotSelectId)) return;
        choose();
        cell->Child("New")->SetActive(false);
        ShowSlots();
        MarkCells();
        Blink(slots[slotSelectId]->Child("Icon")->Get<Sprite>(), 0.3f);
    };
    return *cell;
}

void SelectShipDroneController::ShowSlots() {
    for (int slot = 0; slot < std::ssize(slots); ++slot) {
        DrawChoice(*slots[slot], slot, ChoiceOf(slot));
        slots[slot]->Child("Selected")->SetActive(slot == slotSelectId);
    }
}

// A drone sits in one slot only, so the other slot's drone can't be chosen.
void SelectShipDroneController::MarkCells() {
    int otherSlot = 3 - slotSelectId;
    for (auto [choice, cell] : cells) {
        bool isChosen = choice == ChoiceOf(slotSelectId);
        bool isTaken = slotSelectId != shipSlot && choice != noDrone && choice == ChoiceOf(otherSlot);
        cell->Child("Tick")->SetActive(isChosen);
        cell->Child("Selected")->SetActive(isChosen);
        cell->Child("Badge")->SetActive(isTaken || (isChosen && slotSelectId != shipSlot));
        cell->Child("Badge/Text")->Get<Text>()->text = std::to_string(isTaken ? otherSlot : slotSelectId);
        cell->Get<Button>()->SetInteractable(!isTaken);
    }
}

COMPONENT(SelectShipDroneController)

static void OwnSomeCraft() {
    for (int id = 1; id < 5; ++id) Save().AddUnlockShip(id, SHIP_NAME{id});
    Save().UnlockDrone(DRONE_NAME::Falcon);
    Save().SelectDrone1(DRONE_NAME::Falcon);
}

SCREEN_PREVIEW(.name = "hangar_choose", .prepare = OwnSomeCraft, .open = PreviewPopup<SelectShipDroneController>)
