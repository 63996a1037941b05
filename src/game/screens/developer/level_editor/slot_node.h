#pragma once

#include "game/data/levels/enemy_slot.h"
#include "platform/graphics/sprite.h"

struct Enemy;

// Level editor marker: this part of a floating formation spawns later.
class SpawnCheckPoint : public Component {
public:
    int indexID = 0;
    PROPERTIES(Component)
};

// Marks where a carrier enters.
class EnemyEntry : public Component {
    PROPERTIES(Component)
};

// Marks a group of enemies that a carrier brings.
class EnemyEntryGroup : public Component {
    PROPERTIES(Component)
};

enum class NodeType { Start, End };

// The level editor shows each formation slot as a pair of these markers: the start and the end of its enemy's path.
// Destroying one destroys both; only Delete can remove an end alone.
class SlotNode : public Component {
public:
    // The path that the editor draws and a designer can drag.
    struct EditablePath {
        std::vector<Vec2> waypoints;
        Curve kind = Curve::Straight;
        float delay = 0;   // s
    };

    void SetSlotName(const std::string& value);
    void Delete();
    void Select(bool isSelect);

    // Copies another marker's path: either its shape, scaled (not rotated) to fit between this slot's ends, or its
    // exact points.
    void ClonePath(const std::vector<Vec2>& path, const SlotNode& source, bool isCloneShape, bool isCloneEnd);
    void InversePath(bool horizontal);
    void SetSpawnDelay();
    void ConnectNode();
    void ClearNodeConnect();

    // Shows a preview of the enemy instead of the marker.
    void LoadEnemy(const Enemy* enemy);
    void UnloadEnemy();

    void Start() override;
    void Update() override;
    void OnDestroy() override;

    Optional<Sprite*> spriteRender;
    Optional<SpriteName> worker, creep;   // sprite names
    std::string matrixId, slotName;
    NodeType nodeType = NodeType::Start;
    Ref<SlotNode> startNode, endNode;   // only the partner is set
    EditablePath doPath;
    std::vector<Vec2> enemyPath;   // world space, without the start point
    Ref<SlotNode> cloneSource;
    float spawnDelay = 0, delayPlusValue = 0;   // s
    float speed = 0;                            // units/s
    Vec2 startPosition;
    bool isManualDelete = true;   // false when its partner deletes it
    Ref<SpawnCheckPoint> spawnCheckPoint;
    float floatSpeed = 2;   // units/s
    bool isFloating = false;
    float minY = 0;
    EntryType entryType = EntryType::None;
    Ref<EnemyEntryGroup> enemyEntryGroup;
    int placeHolder = 0;

private:
    void SetColor(Color color) const;
    void ShowPath();

    Ref<Node> preview;
    PROPERTIES(Component, spriteRender, worker, creep, nodeType)
};
