#pragma once

// An online match as both players see it.
class OnlineGameController {
public:
    static OnlineGameController* Instance() { return nullptr; }   // there is none yet

    void ChangeCurrentPlayerLife(int /*lives*/) {}   // tells the opponent
};

class OnlineGameData {
public:
    inline static bool IGameStarted = false;   // on both sides
};
