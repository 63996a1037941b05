#pragma once

#include "game/core/singleton.h"

// The two messages that bring players back: a daily reminder, and one when a free supply box waits, from 16:30 to 17:30.
// Both are scheduled when the player leaves. Whoever opens the game in that hour gets the box of the day; who plays
// already when it begins doesn't.
class NotificationManager : public TSingleton<NotificationManager> {
public:
    // At start-up: from now on the supply box is told of, and a player who comes in its hour gets it.
    void AddNotificationLocal() { Start(BeginSupplyBox()); }
    // Asked for once a second while the home screen stands.
    void RemoveNotifyLocal();
    bool CheckTimeEnableBonusSupplyBox(int beforTime) const;   // min more after the hour's beginning

    void SetNotification();
    void RegisterLocalNotification(int id, int dTime, const std::string& message, const std::string& title);
    void CancelAllLocalNotification();

    // Listens to messages from our server; one can bring a supply box.
    void InitializeFirebaseCM();
    void HandleMessageFCM(const std::string& key, const std::string& value);

    bool isCheckOnlineRemoveNotify = false;   // today's supply box is scheduled to be told of

    void Created() override;
    void Started() override;
    void LateFrame() override;
    void FocusChanged(bool focused) override;
    void Quitting() override;
    void Destroyed() override;

private:
    Routine BeginSupplyBox();
    void ScheduleSupplyBox();
    void GiveSupplyBox();

    bool tellsOfSupplyBox = false, isAway = false, firebaseReady = false;
    AUTHORED(TSingleton<NotificationManager>)
};
