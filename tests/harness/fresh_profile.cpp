/*
 * Isolates a test from the real saves and the real time while the object lives.
 */
#include "harness/fresh_profile.h"

#include <filesystem>

#include "game/data/static.h"
#include "game/services/analytics/analytics_manager.h"
#include "platform/base/clock.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"

FreshProfile::FreshProfile() : folder(CreateTempFolder()) {
    // Comes first, so that the preferences below load from the new folder.
    SetDataFolder(folder + "/files");
    SaveFiles::Reset();
    AnalyticsManager::Reset();
    Preferences::Load();
    Clock::Set(noon);
    Static::flags = {};
}

FreshProfile::~FreshProfile() {
    std::filesystem::remove_all(folder);
    Clock::UseSystemTime();
}
