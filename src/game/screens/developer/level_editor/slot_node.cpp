/*
 * Runs the editor's markers, which are linked in pairs through endNode and startNode; colour,
 * deletion and disconnection pass along these links. enemyPath holds the points of the path, and
 * doPath is what the editor draws. ClonePath and InversePath change enemyPath and then copy it
 * with ShowPath, while ConnectNode sets doPath alone. Start must run before a marker floats,
 * because Update needs its startPosition and minY.
 */
#include "game/screens/developer/level_editor/slot_node.h"

#include "game/data/levels/definitions.h"
#include "game/data/static.h"

COMPONENT(SpawnCheckPoint)
COMPONENT(EnemyEntry)
COMPONENT(EnemyEntryGroup)
COMPONENT(SlotNode)

namespace {

constexpr Color red{1, 0, 0}, yellow{1, 0.92f, 0.016f}, white;
constexpr float belowScreen = 1.5f;   // units; a floating preview restarts here

}   // namespace

void SlotNode::Start() {
    startPosition = GetNode()->WorldPosition();
    minY = Static::MinY() - belowScreen;
}

void SlotNode::Update() {
    if (!isFloating) return;
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() - Vec2{0, floatSpeed * Time::Delta()});
    // Below minY the float ends and the marker returns to its start. Another pass needs isFloating
    // set again.
    if (GetNode()->WorldPosition().y >= minY) return;
    isFloating = false;
    GetNode()->SetWorldPosition(startPosition);
}

void SlotNode::SetSlotName(const std::string& value) {
    slotName = value + (nodeType == NodeType::Start ? "_s" : "_e");
    GetNode()->name = slotName;
}

void SlotNode::Select(bool isSelect) {
    bool isStart = nodeType == NodeType::Start;
    // The colours belong to the ends, not to the marker clicked: whichever one is selected, the
    // start turns red and the end yellow.
    SetColor(!isSelect ? white : isStart ? red : yellow);
    SlotNode* partner = isStart ? endNode : startNode;
    if (partner) partner->SetColor(!isSelect ? white : isStart ? yellow : red);
}

void SlotNode::SetColor(Color color) const {
    if (spriteRender) spriteRender->color = color;
}

// Deleting

void SlotNode::Delete() {
    // With the flag cleared, OnDestroy leaves the partner alone. A start therefore deletes its end
    // explicitly here, while an end goes without its start.
    isManualDelete = false;
    if (nodeType == NodeType::Start && endNode) endNode->Delete();
    GetNode()->Destroy();
}

void SlotNode::OnDestroy() {
    SlotNode* partner = nodeType == NodeType::Start ? endNode : startNode;
    if (!isManualDelete || !partner) return;
    // Cleared before the partner is destroyed, so that its own OnDestroy doesn't turn back to this
    // marker.
    partner->isManualDelete = false;
    partner->GetNode()->Destroy();
}

void SlotNode::ConnectNode() {
    if (endNode) doPath.waypoints = {endNode->GetNode()->WorldPosition()};
}

void SlotNode::ClearNodeConnect() {
    // Works from either marker of the pair. The start is held in a plain pointer because the steps
    // below clear the references that led to it.
    SlotNode* start = nodeType == NodeType::Start ? this : startNode.Get();
    if (!start) return;
    start->doPath.waypoints.clear();
    if (start->endNode) start->endNode->startNode = nullptr;
    start->endNode = nullptr;
    startNode = nullptr;
}

// The path

void SlotNode::ClonePath(const std::vector<Vec2>& path, const SlotNode& source, bool isCloneShape, bool isCloneEnd) {
    if (nodeType == NodeType::End) return;
    Vec2 origin = GetNode()->WorldPosition(), from = source.GetNode()->WorldPosition();
    // By default the end keeps the source's offset from its start, which gives a ratio of 1.
    Vec2 last = path.empty() ? from : path.back(), end = last - from + origin;
    if (endNode && isCloneShape && !isCloneEnd) end = endNode->GetNode()->WorldPosition();
    // With the source at (0, 0), its path (1, 2), (0, 4), this start at (5, 0) and its end at (5,
    // 8), the ratio is 8 / 4 = 2 and (1, 2) lands on (7, 4). An empty path or one of no length
    // uses 1, which avoids a division by zero.
    float length = Distance(last, from), ratio = length > 0 ? Distance(end, origin) / length : 1;
    enemyPath.clear();
    // The last point is left out because the end is added after the loop. Writing the test as
    // size() - 1 would wrap around for an empty path.
    for (size_t index = 0; index + 1 < path.size(); ++index) {
        enemyPath.push_back(isCloneShape ? origin + (path[index] - from) * ratio : path[index]);
    }
    enemyPath.push_back(endNode ? endNode->GetNode()->WorldPosition() : end);
    doPath.kind = source.doPath.kind;
    ShowPath();
}

void SlotNode::InversePath(bool horizontal) {
    Vec2 origin = GetNode()->WorldPosition();
    for (Vec2& point : enemyPath) {
        // Mirrors about this marker: with origin.x at 5, a point at 7 moves to 3.
        if (horizontal) point.x = 2 * origin.x - point.x;
        else point.y = 2 * origin.y - point.y;
    }
    ShowPath();
}

void SlotNode::ShowPath() { doPath.waypoints = enemyPath; }

void SlotNode::SetSpawnDelay() {
    // The increment is used up, so a second call adds nothing: 1.5 s plus 0.5 s stays at 2 s.
    spawnDelay += std::exchange(delayPlusValue, 0);
    doPath.delay = spawnDelay;
}

// The preview

void SlotNode::LoadEnemy(const Enemy* enemy) {
    // Comes first because it removes the old preview and also shows the marker again, which the
    // next line then hides.
    UnloadEnemy();
    if (spriteRender) spriteRender->SetEnabled(false);
    if (enemy) preview = Instantiate("Prefabs/Enemies/" + enemy->enemyName, GetNode());
}

void SlotNode::UnloadEnemy() {
    if (spriteRender) spriteRender->SetEnabled(true);
    if (preview) preview->Destroy();
}
