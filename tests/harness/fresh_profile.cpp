#include "harness/fresh_profile.h"

#include <filesystem>

#include "game/data/static.h"
#include "platform/base/clock.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

FreshProfile::FreshProfile() : folder(CreateTempFolder()) {
    SetDataFolder(folder + "/files");
    Preferences::Load();
    Clock::Set(noon);
    Static::flags = {};
}

FreshProfile::~FreshProfile() {
    std::filesystem::remove_all(folder);
    Clock::UseSystemTime();
}
