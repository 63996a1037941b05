#pragma once

#include "platform/scene/node.h"

// The battle's scrolling background. The campaign moves on to the next map every few levels; endless play goes through
// all of them by chance.
class BGInGame : public Component {
public:
    static BGInGame* Instance() { return instance; }

    void NextMap();
    void PrevMap();
    void EndlessNextMap();
    int CurrentMapId() const { return currentMapId; }   // from 1

    void Created() override { instance = this; }
    void Started() override;

private:
    void ChooseForLevel(int level);
    void LoadMap(int map);
    void Fit(Node& map) const;

    static inline Ref<BGInGame> instance;
    Node* oldMapContainer = nullptr;   // the maps of all modes but the hard one
    Node* newMapContainer = nullptr;
    Node* inUseMaps = nullptr;
    int currentMapId = 1, lastMapId = 1;
    std::vector<int> randomMapIds;
    size_t randomMapIdIndex = 0;
    AUTHORED(Component, oldMapContainer, newMapContainer)
};
