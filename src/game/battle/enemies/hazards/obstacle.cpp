/*
 * Builds a group of pooled barriers under one node, joins pairs of them with lasers and later
 * gives them back. Init has to come first: it fills the map and the extent and hides the children.
 * FallingDown then shows them or starts the fall. The end of a wave and the end of a fall both
 * lead to ClearAndDisappear.
 */
#include "game/battle/enemies/hazards/obstacle.h"

#include <cstdio>

#include "game/battle/enemies/hazards/barrier.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/log.h"

namespace {

constexpr float indestructible = 100000;   // health
constexpr float screenMargin = 0.5f;       // units

float HealthOf(const ObstacleNode& node, const Difficult& difficult) {
    // Only a barrier with a record gets scaled health: a baseHP of 200 and a mobHP of 1.5 give
    // 300.
    const Enemy* record = node.obstacleName == "Barrier" ? GameData::Instance()->enemies.Find("Barrier") : nullptr;
    return record ? record->baseHP * difficult.mobHP : indestructible;
}

}   // namespace

void Obstacle::OnEnable() { RegisterListener(*this, EventID::WaveEnd, &Obstacle::OnWaveEnd); }

void Obstacle::Init(const ObstacleObject& record, const Difficult& difficult) {
    GetNode()->SetLocalPosition(record.localPosition);
    fallingSpeed = record.floatSpeed;
    // The node goes back to a pool, so values from an earlier use must not remain.
    top = bottom = 0;
    barriers.clear();
    for (const ObstacleNode& node : record.obstacleNodes) {
        Node* object = Pooling::Instance().SpawnObject(node.obstacleName, false, "Obstacles/");
        if (!object) continue;
        // A rotating arm sweeps a circle: at y = 2 with an arm of 1.5, top becomes 3.5 and bottom
        // stays 0.
        const float reach = node.isRotate ? node.armLength : 0;
        top = std::max(top, node.localPosition.y + reach);
        bottom = std::min(bottom, node.localPosition.y - reach);
        object->SetParent(GetNode());
        auto* barrier = object->Get<Barrier>();
        barrier->Setup(HealthOf(node, difficult), node);
        barriers[node.nodeId] = barrier;
        if (!node.autoDestroy) GameController::Instance()->AddEnemy(barrier);
    }
    for (const std::string& pair : record.pairNodes) {
        int first = 0, second = 0;
        // Looking up an unknown id adds a null entry, which ClearAndDisappear skips.
        if (std::sscanf(pair.c_str(), "%d.%d", &first, &second) == 2 && barriers[first] && barriers[second])
            BarrierLaser::Spawn(GetNode())->Join(barriers[first], barriers[second]);
        else LogError("the obstacle link \"" + pair + "\" names no two nodes");
    }
    ShowChildren(false);
}

void Obstacle::FallingDown(bool falling) {
    if (falling) StartCoroutine(Fall());
    else ShowChildren(true);
}

Coroutine Obstacle::Fall() {
    Node* node = GetNode();
    bool isShown = false;
    do {
        co_await NextFrame{};
        node->SetWorldPosition(node->WorldPosition() - Vec2{0, fallingSpeed * Time::Delta()});
        const bool isNear = node->WorldPosition().y + bottom < Static::MaxY() + screenMargin;
        // Shows the children just once, so one that is switched off later stays off.
        if (isNear && !std::exchange(isShown, true)) ShowChildren(true);
    } while (node->WorldPosition().y + top >= Static::MinY() - screenMargin);
    ClearAndDisappear(false);
}

void Obstacle::ShowChildren(bool value) {
    for (size_t index = 0; index < GetNode()->ChildCount(); ++index) GetNode()->Child(index)->SetActive(value);
}

void Obstacle::ClearAndDisappear(bool spawnExplode) {
    RemoveListener(*this, EventID::WaveEnd, &Obstacle::OnWaveEnd);   // removing a barrier may end the wave
    for (const auto& [_, barrier] : std::exchange(barriers, {})) {
        if (!barrier) continue;
        if (spawnExplode && barrier->inScreen) barrier->ShowExplosion();
        GameController::Instance()->RemoveEnemy(barrier, false, true);
    }
    Pooling::Instance().ReturnObject(GetNode());
}

COMPONENT(Obstacle)
