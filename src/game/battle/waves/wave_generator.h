#pragma once

#include <functional>

#include "game/battle/waves/game_wave.h"
#include "platform/base/random.h"

struct Formation;

// Deals its items in random order, each once before any repeats.
template <class Item>
class Deck {
public:
    void Add(Item item) { items.push_back(std::move(item)); }
    bool IsEmpty() const { return items.empty(); }
    const Item& Deal(Random& random) {
        if (next == 0) random.Shuffle(items);
        return items[std::exchange(next, (next + 1) % items.size())];
    }

private:
    std::vector<Item> items;
    size_t next = 0;
};

// Builds waves one at a time for the modes without a level file. The mode's policy chooses what kind of wave comes
// next; the generator picks the formation and the enemies, and scales their strength and gold. It uses only content
// that is neither in testing nor missing a prefab.
class WaveGenerator {
public:
    struct Choice {
        BehaviorScript script;
        WaveType type;
    };
    // Receives the previous wave's script, which is BossWave at the start and after a boss or miniboss.
    using Policy = std::function<Choice(BehaviorScript lastScript, Random& random)>;

    WaveGenerator(Policy policy, Random random);

    // `waveNumber` sets the difficulty. Call with consecutive numbers.
    GameWave LoadWave(int waveNumber);

    // The enemies that waves can hold.
    static std::vector<const Enemy*> AvailableEnemies();
    // Not capped by the difficulty table; bosses scale with it.
    static float DifficultyOf(int waveNumber);

private:
    void AdvanceBehaviorMod(int waveNumber);
    const Formation& NextFormation(WaveType type);
    std::map<int, std::string> EnemyNameByPlaceHolder(WaveType type);
    bool RollHoarder(WaveType type);
    float NextWaveGold(WaveType type);

    Policy policy;
    Random random;
    std::map<WaveType, Deck<const Formation*>> formations;
    std::map<WaveType, Deck<std::string>> bossNames;   // for Boss and MiniBoss waves
    std::vector<std::string> eliteEnemyNames;

    BehaviorScript lastBehaviorScript = BehaviorScript::BossWave;
    float waveBehaviorMod = 0.65f, modChange = 0.35f;   // multiplier of the enemies' aggression, and its step
    bool hoarderSpawnLastWave = false;
    std::map<WaveType, int> paidWaveCounts;   // each kind of wave pays more every time
    int hoarderWaveCount = 0;
};
