#include "analytics/analytics_manager.h"

#include "platform/clock.h"
#include "platform/storage/preferences.h"

int AnalyticsManager::firstOpenTime() {
    if (Preferences::Get("firstopentime", 0) == 0) Preferences::Set("firstopentime", Clock::Seconds());
    return Preferences::Get("firstopentime", 0);
}
