#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"

// A horde spawner that spawns nothing. It removes itself: it can't be hit, so the wave would otherwise never end.
class HordeManager : public BaseEnemy {
public:
    void Init(const Enemy& enemy, const EnemySlot& slot) override {
        BaseEnemy::Init(enemy, slot);
        isReady = true;
    }
    void StartSelfBehavior() override {
        if (std::exchange(isReady, false)) SpawnHorde();
    }
    void SpawnHorde() { StopTheHorde(); }
    void StopTheHorde() {
        CallLater([this] { GameController::Instance()->RemoveEnemy(this, false, true); }, 1);
    }

    void OnEnable() override { StartSelfBehavior(); }
    void OnContactBegin(const Contact&) override {}

private:
    float spawnDelay = 0.3f;   // s
    int hordeSize = 150;
    bool isReady = false;
    PROPERTIES(BaseEnemy, spawnDelay, hordeSize)
};

COMPONENT(HordeManager)   // dormant
