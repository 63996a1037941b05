#pragma once

#include "game/data/levels/enemy_slot.h"
#include "platform/graphics/sprite.h"

struct Enemy;

// Marks in the level editor that a part of a floating formation comes later.
class SpawnCheckPoint : public Component {
public:
    int indexID = 0;
    AUTHORED(Component)
};

// Marks where a carrier enters.
class EnemyEntry : public Component {
    AUTHORED(Component)
};

// Marks a group of those whom a carrier brings.
class EnemyEntryGroup : public Component {
    AUTHORED(Component)
};

enum class NodeType { Start, End };

// The level editor shows each place of a formation by two of these: where its enemy begins to fly, and where it
// arrives. Deleting one deletes both.
class SlotNode : public Component {
public:
    // What the editor draws and lets a designer pull at.
    struct EditablePath {
        std::vector<Vec2> waypoints;
        Curve kind = Curve::Straight;
        float delay = 0;   // s
    };

    void SetSlotName(const std::string& value);
    void Delete();
    void Select(bool isSelect);

    // Takes over the path of another marker: its shape, turned by nothing and scaled to fit between this marker's two
    // ends, or its very points.
    void ClonePath(const std::vector<Vec2>& path, const SlotNode& source, bool isCloneShape, bool isCloneEnd);
    void InversePath(bool horizontal);
    void SetSpawnDelay();
    void ConnectNode();
    void ClearNodeConnect();

    // Shows who could come here, in place of the marker.
    void LoadEnemy(const Enemy* enemy);
    void UnloadEnemy();

    void Started() override;
    void Frame() override;
    void Destroyed() override;

    Sprite* spriteRender = nullptr;
    std::string worker, creep;   // pictures
    std::string matrixId, slotName;
    NodeType nodeType = NodeType::Start;
    Ref<SlotNode> startNode, endNode;   // each has the other one only
    EditablePath doPath;
    std::vector<Vec2> enemyPath;   // in the world, without the start
    Ref<SlotNode> cloneSource;
    float spawnDelay = 0, delayPlusValue = 0;   // s
    float speed = 0;                            // units/s
    Vec2 startPosition;
    bool isManualDelete = true;   // and no partner deletes it
    Ref<SpawnCheckPoint> spawnCheckPoint;
    float floatSpeed = 2;   // units/s
    bool isFloating = false;
    float minY = 0;
    EntryType entryType = EntryType::None;
    Ref<EnemyEntryGroup> enemyEntryGroup;
    int placeHolder = 0;

private:
    void Tint(Color color) const;
    void ShowPath();
    AUTHORED(Component, spriteRender, worker, creep, nodeType)
};
