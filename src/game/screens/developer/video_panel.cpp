/*
 * Controls what a running battle shows, by switching the nodes of the ship and the background
 * directly. SetVideoPanel copies the battle's present state into the toggles and the map picture,
 * and Start calls it once. It needs a scene in which GameController and BGInGame exist.
 */
#include "game/battle/effects/bg_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/ui/screen_preview.h"
#include "platform/graphics/sprite.h"
#include "platform/ui/toggle.h"

// Prepares a battle for recording footage: hides the ship, changes the map, or replaces it with a plain colour.
class VideoPanel : public Component {
public:
    void SetVideoPanel() {
        // Finds active ships only. While the ship is hidden, the search fails and shipModel keeps
        // the earlier node, through which ShipToggle can show it again.
        if (auto* shown = GameController::Instance()->ShipTransform()->GetInChildren<BaseShip>(Node::Filter::Active)) {
            shipModel = shown->GetNode();
        }
        shipToggle->Set(shipModel && shipModel->IsActive());
        bgToggle->Set(BGInGame::Instance()->GetNode()->IsActive());
        ShowMap();
    }

    void Start() override { SetVideoPanel(); }

    void ShipToggle(bool isShown) {
        if (shipModel) shipModel->SetActive(isShown);
    }
    void BGToggle(bool isShown) { BGInGame::Instance()->GetNode()->SetActive(isShown); }
    void NextMap() {
        BGInGame::Instance()->NextMap();
        ShowMap();
    }
    void PrevMap() {
        BGInGame::Instance()->PrevMap();
        ShowMap();
    }
    void SetBGColor(std::string name) {
        // Created on the first choice of a colour and recoloured after that.
        if (!backdrop) backdrop = Instantiate("Prefabs/Others/Backdrop")->Get<Visual>();
        // A name other than "green" gives blue.
        backdrop->color = name == "green" ? green : blue;
    }
    // Hides the panel alone; the chosen ship, map and backdrop settings stay.
    void Close() { videoPanel->SetActive(false); }

private:
    void ShowMap() {
        mapImage->SetPicture("Backgrounds/Map" + std::to_string(BGInGame::Instance()->CurrentMapId()) + "/landmark1");
    }

    Node* videoPanel = nullptr;
    Toggle *shipToggle = nullptr, *bgToggle = nullptr;
    Sprite* mapImage = nullptr;
    Color green, blue;

    Ref<Node> shipModel;
    Ref<Visual> backdrop;
    METHODS(SetVideoPanel, ShipToggle, BGToggle, NextMap, PrevMap, SetBGColor, Close)
    PROPERTIES(Component, videoPanel, shipToggle, bgToggle, mapImage, green, blue)
};
COMPONENT(VideoPanel)

SCREEN_PREVIEW(
        .name = "video_panel", .scene = "SceneInGame", .open = [] { return PreviewPrefab("UI/Developer/VideoPanel"); })
