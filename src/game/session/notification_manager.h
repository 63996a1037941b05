#pragma once

#include "game/core/singleton.h"

// Schedules two local notifications when the player leaves: a daily reminder, and one for the free supply box available
// from 16:30 to 17:30. Opening the game in that window grants the day's box; already playing when it starts does not.
class NotificationManager : public TSingleton<NotificationManager> {
public:
    // Call at start-up: enables the supply box notification, and grants the box if within its window.
    void AddNotificationLocal() { StartCoroutine(EnableSupplyBox()); }
    // Called once a second by CheckLiveTime.
    void RemoveNotifyLocal();
    bool CheckTimeEnableBonusSupplyBox(int startOffset) const;   // startOffset: minutes added to the window's start

    void SetNotification();
    void RegisterLocalNotification(int id, int delay, const std::string& message, const std::string& title);
    void CancelAllLocalNotification();

    // Listens for push messages, which can grant a supply box.
    void InitializeFirebaseCM();
    void HandleMessageFCM(const std::string& key, const std::string& value);

    bool isCheckOnlineRemoveNotify = false;   // today's supply box notification is scheduled

    void OnCreate() override { KeepFirstInstance(); }
    void Start() override;
    void LateUpdate() override;
    void OnFocusChange(bool focused) override;
    void OnQuit() override;
    void OnDestroy() override;

private:
    Coroutine EnableSupplyBox();
    void ScheduleSupplyBox();
    void GiveSupplyBox();

    bool supplyBoxEnabled = false, inBackground = false, firebaseReady = false;
    PROPERTIES(TSingleton<NotificationManager>)
};
