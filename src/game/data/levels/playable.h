#pragma once

struct Level;

// True if every enemy and obstacle in the level has a prefab. Other levels stay locked.
bool HasAllPrefabs(const Level& level);

// Returns the end of the unbroken run of playable campaign levels, at most `level`.
int HighestPlayable(int level);
