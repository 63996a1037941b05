#pragma once

#include "game/data/names.h"
#include "game/ui/dismissible_popup.h"
#include "platform/graphics/text.h"

// Chooses the ship and the two drones for the next battle. A tap takes the craft at once.
class SelectShipDroneController : public DismissiblePopup<SelectShipDroneController> {
public:
    void SetCallBackShipChoose(std::function<void()> callback) { callBackSelectShip = std::move(callback); }
    void BtChangeShipDrone(int slot);   // 0: the ship; 1 and 2: the drones

    void Start() override { BtChangeShipDrone(0); }

private:
    void ShowSlots();
    void ListShips();
    void ListDrones();
    void MarkCells();
    Node& AddCell(int choice, std::function<void()> choose);

    std::vector<Node*> slots;
    Node* list = nullptr;
    Text* title = nullptr;

    int slotSelectId = 0;
    std::map<int, Node*> cells;   // by ship id or DRONE_NAME
    std::function<void()> callBackSelectShip;
    METHODS(BtChangeShipDrone)
    PROPERTIES(DismissiblePopup, slots, list, title)
};
