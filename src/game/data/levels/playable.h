#pragma once

#include <string>

struct Formation;
struct Level;

// Generated waves leave out the enemies and formations that fail these checks.
bool HasEnemyPrefab(const std::string& name);
bool HasAllPrefabs(const Formation& formation);

// True if every enemy and obstacle in the level has a prefab. Other levels stay locked.
bool HasAllPrefabs(const Level& level);

// The one rule for the map, the level popup and "Next level": the player has reached the level, and it and all levels
// before it can be played. A level's star requirement is separate.
int HighestPlayableLevel(bool isHard);
inline bool CanPlayLevel(int level, bool isHard) { return level >= 1 && level <= HighestPlayableLevel(isHard); }
