#pragma once

#include "game/data/levels/formation.h"
#include "platform/scene/node.h"

class BaseEnemy;

// Brings groups of enemies into a formation: a portal opens and lets them out one after the other.
class EnemyCarrier : public Component {
public:
    struct EntryGroup {
        float groupDelay = 0, enemySpawnDelay = 0;   // s
        std::vector<Ref<BaseEnemy>> carryEnemies;
        std::vector<EnemySlot> enemySlots;   // parallel to carryEnemies
    };

    void Init(const Entry& entry, float checkPointDelay);
    // Returns false if there is no such group or this isn't a portal; the enemy must then fly in by itself.
    bool AddEnemy(BaseEnemy* baseEnemy, const EnemySlot& enemySlot, int groupIndex);
    void Spawn();

    CarrierEntry carrierEntryType = CarrierEntry::Portal;
    EntryLocation spawnLocationEnum = EntryLocation::TopRight;
    Vec2 startPosition, spawnPosition{0, 1};   // where it waits, where it opens
    bool useCustomPosition = false;
    float checkPointDelay = 0, spawnDelay = 0;   // s
    float flySpeed = 0;
    std::vector<EntryGroup> entryGroups;

private:
    Coroutine PortalAction(float delay);
    Coroutine SpawnEnemy(EntryGroup entryGroup);
    void ReleaseEnemy(BaseEnemy& enemy, EnemySlot slot);

    Node* portal = nullptr;   // opens when activated
    PROPERTIES(Component, portal)
};
