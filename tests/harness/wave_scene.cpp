/*
 * Sets up a battle from small prefabs defined in code and builds waves for it from the game's
 * formations. The prefabs have to be added before the battle is instantiated. A test then creates
 * a wave, may edit it, and starts it.
 */
#include "harness/wave_scene.h"

COMPONENT(WaveTestController)

WaveScene::WaveScene(uint64_t seed) : world({}, {.seed = seed}) {
    Prefab::Add("Prefabs/Enemies/Recruit", Json::Parse(R"({ "tag": "Enemy", "layer": "Enemy", "BaseEnemy": {},
        "Box": { "size": [0.6, 0.5] }, "children": [{ "name": "Body", "Glow": {} }] })"));
    Prefab::Add("Prefabs/Battle", Json::Parse(R"({ "WaveTestController": { "shipTransform": "Ship" }, "InGameSound": {},
        "children": [{ "name": "Ship", "at": [0, -3] }] })"));
    battle = Instantiate("Prefabs/Battle")->Get<WaveTestController>();
    waves = Instantiate("Prefabs/Others/WaveController")->Get<WaveController>();
    world.Run(Time::frame);
}

GameWave WaveScene::CreateWave(const std::string& name, const std::string& enemy,
                               std::map<int, std::string> overrides) const {
    const GameData& data = *GameData::Instance();
    const Formation* formation = data.formations.Find(name);
    if (!formation) throw std::runtime_error("no formation " + name);
    GameWave wave;
    wave.formationName = name;
    wave.waveType = formation->waveType;
    wave.enemySlots = formation->enemyList;
    for (const EnemySlot& slot : wave.enemySlots) {
        // With overrides {{2, "Boss"}}, each slot whose placeholder is 2 gets "Boss" and the
        // others get `enemy`.
        auto found = overrides.find(slot.placeHolder);
        std::string name = found == overrides.end() ? enemy : found->second;
        const Enemy* record = data.enemies.Find(name);
        // A name that the game data lacks gets a record with 10 base HP.
        wave.enemies.push_back(record ? *record : Enemy{.baseHP = 10, .enemyName = name});
    }
    return wave;
}

void WaveScene::Start(GameWave wave) {
    // Copies the wave before the next line moves it away.
    battle->waveLists = {wave};
    waves->StartWave(std::move(wave));
}
