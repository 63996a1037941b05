#pragma once

#include "game/core/singleton.h"

// Opens and closes the campaign leaderboard, a screen below the navigator.
class CreateLeaderboard : public CreateInstance<CreateLeaderboard> {
public:
    void Init();
    void CloseBoard();
    bool IsActive() const;
};
