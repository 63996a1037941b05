#pragma once

#include "game/pvp/league.h"
#include "game/ui/base_box.h"

// Offers the prizes that are due, and then announces a new season. Does nothing if there is neither.
void ShowSeasonSettlement(const SeasonSettlement& due);
