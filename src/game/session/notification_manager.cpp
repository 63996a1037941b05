/*
 * Plans local notifications around the player's absence and hands out one supply box a day in an
 * afternoon window. EnableSupplyBox has to run first: until it sets supplyBoxEnabled, focus
 * changes neither grant a box nor schedule its notification. Leaving cancels everything and
 * schedules afresh, while returning cancels again and tries GiveSupplyBox. The day stored in the
 * save limits that grant to once daily, and isFreeClassicSupplyBoxFromNoti carries a granted box
 * to the boxes' tab, or to OnQuit if the tab was not opened.
 */
#include "game/session/notification_manager.h"

#include "game/core/app_settings.h"
#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/check_live_time.h"
#include "platform/base/clock.h"
#include "platform/io/preferences.h"
#include "platform/os/local_notifications.h"
#include "platform/os/push_messages.h"

namespace {

constexpr int windowStart = 16 * 60 + 30, windowEnd = 17 * 60 + 30;      // minutes since midnight, inclusive
constexpr int supplyBoxToday = 1, supplyBoxTomorrow = 0, reminder = 3;   // notification ids

int MinuteOfDay() { return (Clock::Seconds() - Clock::Midnight()) / 60; }
bool AreBoxesUnlocked() { return CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_GACHA); }

}   // namespace

void NotificationManager::Start() {
    Static::flags.canShowPopupCustomOfferSessionStart = true;
    Static::flags.canShowPopupCustomOfferBackToMain = false;
    Static::flags.indexShowPopupOnHome = 0;
}

Coroutine NotificationManager::EnableSupplyBox() {
    // GiveSupplyBox uses the loaded save without a null test, so it must not run before this wait
    // ends.
    co_await Until{[] { return LoadedSave() != nullptr; }};
    supplyBoxEnabled = true;
    if (Preferences::Get("d_register_notification", 0) != Clock::Day()) ScheduleSupplyBox();
    GiveSupplyBox();
}

void NotificationManager::ScheduleSupplyBox() {
    Preferences::Set("d_register_notification", Clock::Day());
    int now = Clock::Seconds(), target = Clock::Midnight() + windowStart * 60;
    // At 15:00 the target is today's 16:30, a delay of 5400 s under id 1. At 17:00 that time has
    // passed, so a day is added: 84600 s under id 0, and RemoveNotifyLocal leaves that one alone.
    isCheckOnlineRemoveNotify = target >= now;
    if (!isCheckOnlineRemoveNotify) target += Clock::secondsPerDay;
    RegisterLocalNotification(isCheckOnlineRemoveNotify ? supplyBoxToday : supplyBoxTomorrow, target - now,
                              UILocalization::GetLocalizedValue("txt_notify_supply_box"), "");
}

// Grants the box once a day, if the game is opened during the time window.
void NotificationManager::GiveSupplyBox() {
    if (!CheckTimeEnableBonusSupplyBox(0) || LoadedSave()->GetDayOfReceiveNotify() >= Clock::Day()) return;
    // The day is recorded together with the grant, so a second call on the same day returns above.
    LoadedSave()->SetDayOfReceiveNotify(Clock::Day());
    if (AreBoxesUnlocked()) Static::flags.isFreeClassicSupplyBoxFromNoti = true;   // their tab opens and adds it
    else LoadedSave()->AddFreeSupplyBox(1);
}

void NotificationManager::RemoveNotifyLocal() {
    // Moves the start of the window to minute 930, or 15:30, so the notification is already
    // cancelled for a player who is online in the hour before it is due.
    constexpr int startOffset = -60;   // minutes
    if (inBackground || !isCheckOnlineRemoveNotify || !CheckTimeEnableBonusSupplyBox(startOffset)) return;
    // Clearing the flag makes the cancelling happen once, not every second, until
    // ScheduleSupplyBox sets it again.
    isCheckOnlineRemoveNotify = false;
    CancelAllLocalNotification();
    if (!CheckTimeEnableBonusSupplyBox(0) || !LoadedSave() || LoadedSave()->GetDayOfReceiveNotify() >= Clock::Day())
        return;
    Static::flags.isFreeClassicSupplyBoxFromNoti = false;
    LoadedSave()->SetDayOfReceiveNotify(Clock::Day());
}

bool NotificationManager::CheckTimeEnableBonusSupplyBox(int startOffset) const {
    int minute = MinuteOfDay();
    return minute >= windowStart + startOffset && minute <= windowEnd;
}

void NotificationManager::SetNotification() {
    LocalNotifications::Schedule({.id = reminder,
                                  .title = AppSettings::Instance().productName,
                                  .text = UILocalization::GetLocalizedValue("txt_notify_reminder"),
                                  .time = Clock::Seconds() + Clock::secondsPerDay,
                                  .interval = Clock::secondsPerDay});
}

void NotificationManager::RegisterLocalNotification(int id, int delay, const std::string& message,
                                                    const std::string& title) {
    LocalNotifications::Schedule({.id = id, .title = title, .text = message, .time = Clock::Seconds() + delay});
}

void NotificationManager::CancelAllLocalNotification() { LocalNotifications::CancelAll(); }

void NotificationManager::OnFocusChange(bool focused) {
    // Cancelling first keeps repeated focus changes from piling up notifications. inBackground
    // then stops RemoveNotifyLocal from cancelling what is scheduled below.
    CancelAllLocalNotification();
    inBackground = !focused;
    if (!inBackground) {
        if (supplyBoxEnabled) GiveSupplyBox();   // the player may have come back for the box
        return;
    }
    SetNotification();
    if (supplyBoxEnabled) ScheduleSupplyBox();
}

void NotificationManager::OnQuit() {
    // A battle or a search for an opponent may have kept the boxes' tab from opening.
    if (LoadedSave() && std::exchange(Static::flags.isFreeClassicSupplyBoxFromNoti, false))
        LoadedSave()->AddFreeSupplyBox(1);
    OnFocusChange(false);
}

void NotificationManager::LateUpdate() { LocalNotifications::ShowDue(); }

void NotificationManager::InitializeFirebaseCM() {
    LogDebug("Init Firebase CM");
    firebaseReady = true;
    PushMessages::SetListener(
        [this](const std::string& key, const std::string& value) { HandleMessageFCM(key, value); });
}

void NotificationManager::OnDestroy() {
    // The listener captured this, so it has to be replaced before the object is gone.
    if (firebaseReady) PushMessages::SetListener({});
}

void NotificationManager::HandleMessageFCM(const std::string& key, const std::string&) {
    bool isBox =
        key == "free_1_classic_supply_box" && CheckTimeEnableBonusSupplyBox(0) && LoadedSave() && AreBoxesUnlocked();
    // Sets a flag rather than adding a box, so several messages before the tab opens still give
    // one box.
    if (isBox || key == "test_add_supply_box") Static::flags.isFreeClassicSupplyBoxFromNoti = true;
}
COMPONENT(NotificationManager)
