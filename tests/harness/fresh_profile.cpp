#include "harness/fresh_profile.h"

#include <cstdlib>
#include <filesystem>

#include "platform/base/clock.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

static std::string CreateTempFolder() {
    std::string folder = std::filesystem::temp_directory_path() / "skyrovant-XXXXXX";
    return mkdtemp(folder.data());
}

FreshProfile::FreshProfile() : folder(CreateTempFolder()) {
    SetDataFolder(folder + "/files");
    Preferences::Load();
    Clock::Set(noon);
}

FreshProfile::~FreshProfile() {
    std::filesystem::remove_all(folder);
    Clock::UseSystemTime();
}
