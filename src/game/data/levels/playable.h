#pragma once

struct Level;

// Whether all enemies and obstacles of a level are there. Levels that wait for theirs stay locked.
bool IsWhole(const Level& level);

// The highest campaign level up to this one that can be played without a gap before it.
int HighestPlayable(int level);
