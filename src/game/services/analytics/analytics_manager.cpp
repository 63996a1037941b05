#include "game/services/analytics/analytics_manager.h"

#include "platform/base/clock.h"
#include "platform/io/preferences.h"

int AnalyticsManager::firstOpenTime() {
    if (Preferences::Get("firstopentime", 0) == 0) Preferences::Set("firstopentime", Clock::Seconds());
    return Preferences::Get("firstopentime", 0);
}
