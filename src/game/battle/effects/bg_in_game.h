#pragma once

#include "game/core/singleton.h"
#include "platform/scene/node.h"

// The battle's scrolling background. The campaign advances to the next map every few levels; endless mode cycles
// through all of them in random order.
class BGInGame : public SceneSingleton<BGInGame> {
public:
    void NextMap();
    void PrevMap();
    void EndlessNextMap();
    int CurrentMapId() const { return currentMapId; }   // 1-based

    void Start() override;
    void Update() override;

private:
    void ChooseForLevel(int level);
    void LoadMap(int map);
    Node& CurrentMap() const { return *inUseMaps->Child(static_cast<size_t>(currentMapId - 1)); }
    void FitToScreen();

    Node* oldMapContainer = nullptr;   // maps for every mode except hard
    Node* newMapContainer = nullptr;
    Node* inUseMaps = nullptr;
    int currentMapId = 1, lastMapId = 1;
    std::vector<int> randomMapIds;
    size_t randomMapIdIndex = 0;
    Vec2 fittedSize;   // the camera's size at the last fit
    PROPERTIES(SceneSingleton, oldMapContainer, newMapContainer)
};
