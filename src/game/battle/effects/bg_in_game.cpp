/*
 * Chooses which background map is active and fits it to the camera. Start picks the container for
 * the mode, then either the first map of a shuffled list or the one that belongs to the level.
 * Every change goes through LoadMap, which keeps currentMapId and lastMapId in step. Map ids start
 * at 1, child indices at 0.
 */
#include "game/battle/effects/bg_in_game.h"

#include <numeric>

#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/player_prefs_c.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/sprite.h"

COMPONENT(BGInGame)

namespace {

constexpr int levelsPerMap = 8;
constexpr float mapWidth = 5.625f;      // units
constexpr float screenMargin = 0.15f;   // units on each side, for camera shake

}   // namespace

void BGInGame::Start() {
    bool isHard = GameController::Instance()->isHardMode();
    inUseMaps = isHard ? newMapContainer : oldMapContainer;
    inUseMaps->SetActive(true);
    randomMapIds.resize(inUseMaps->ChildCount());
    std::iota(randomMapIds.begin(), randomMapIds.end(), 1);
    Random::gameplay.Shuffle(randomMapIds);
    if (GameController::Instance()->isEndless()) LoadMap(randomMapIds.front());
    else ChooseForLevel(UINaviInGame::Instance()->curLevel);
}

// Fits again only when the camera's size has changed since the last fit.
void BGInGame::Update() {
    if (Camera::Size() != fittedSize) FitToScreen();
}

// The current map and the level at which it last changed are stored in the preferences.
void BGInGame::ChooseForLevel(int level) {
    int map = PlayerPrefsC::GetInt("bgmapid", 1), changedAt = PlayerPrefsC::GetInt("lvlmap", 1);
    // Levels 1 to 4 use map 1 and levels 5 to 8 map 2. As changedAt is then 1, level 9 is the
    // first to advance (9 - 1 = 8), to map 3, and level 17 the next.
    if (level <= levelsPerMap) {
        map = level <= levelsPerMap / 2 ? 1 : 2;
        changedAt = 1;
    } else if (int64_t{level} - changedAt >= levelsPerMap) {
        map = map >= static_cast<int>(inUseMaps->ChildCount()) ? 1 : map + 1;
        changedAt = level;
    }
    PlayerPrefsC::SetInt("bgmapid", map);
    PlayerPrefsC::SetInt("lvlmap", changedAt);
    LoadMap(map);
}

void BGInGame::LoadMap(int map) {
    currentMapId = std::clamp(map, 1, static_cast<int>(inUseMaps->ChildCount()));
    // The old map goes off before the new one comes on. The other way round, reloading the same
    // map would hide it.
    inUseMaps->Child(static_cast<size_t>(lastMapId - 1))->SetActive(false);
    FitToScreen();
    CurrentMap().SetActive(true);
    lastMapId = currentMapId;
}

// Covers the screen: taller screens show more of the image, wider ones scale it up.
void BGInGame::FitToScreen() {
    Node& map = CurrentMap();
    fittedSize = Camera::Size();
    Vec2 screen = fittedSize + Vec2{screenMargin, screenMargin} * 2;
    // A camera 10.95 units wide gives 11.25 with the margins and a scale of 2. If it is 20 high,
    // tiled layers get a height of 20.3 / 2 = 10.15, which the scale turns back into 20.3.
    float scale = screen.x / mapWidth;
    map.SetLocalScale(scale);
    for (Sprite* layer : map.GetAllInChildren<Sprite>())
        if (layer->tiled) layer->SetSize({mapWidth, screen.y / scale});
}

// With five maps, 5 % 5 + 1 leads back to map 1.
void BGInGame::NextMap() { LoadMap(currentMapId % static_cast<int>(inUseMaps->ChildCount()) + 1); }

void BGInGame::PrevMap() { LoadMap(currentMapId > 1 ? currentMapId - 1 : static_cast<int>(inUseMaps->ChildCount())); }

void BGInGame::EndlessNextMap() {
    // Each map appears once per pass, then the list is shuffled anew.
    if (++randomMapIdIndex == randomMapIds.size()) {
        randomMapIdIndex = 0;
        Random::gameplay.Shuffle(randomMapIds);
    }
    LoadMap(randomMapIds[randomMapIdIndex]);
}
