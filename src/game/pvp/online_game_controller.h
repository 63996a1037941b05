#pragma once

// The state of an online match that both players share.
class OnlineGameController {
public:
    static OnlineGameController* Instance() { return nullptr; }   // not implemented yet

    void ChangeCurrentPlayerLife(int /*lives*/) {}   // notifies the opponent
};

class OnlineGameData {
public:
    inline static bool IGameStarted = false;   // on both sides
};
