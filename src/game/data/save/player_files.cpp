#include <filesystem>

#include "game/data/levels/save_load.h"
#include "game/data/static.h"
#include "platform/base/log.h"
#include "platform/io/files.h"
#include "platform/io/text_container.h"

void SaveLoad::SaveText(const std::string& path, const std::string& fileName, std::string_view text) {
    WriteFile(path + fileName, PackText(text));
}

std::string SaveLoad::LoadText(const std::string& path, const std::string& fileName) {
    std::optional<std::string> bytes = ReadFile(path + fileName);
    if (!bytes) return "";
    std::optional<std::string> text = UnpackText(*bytes);
    if (text) return *text;
    LogError(path + fileName + " is not a valid save file");
    QuarantineFile(path + fileName);
    return "";
}

bool SaveLoad::LoadPlayerText(const std::string& fileName, const std::function<void(const std::string&)>& read) {
    std::string path = Static::strPathSavedDataNew();
    if (!std::filesystem::exists(path + fileName)) path = Static::strPathSavedData();
    std::string text = LoadText(path, fileName);
    if (text.empty()) return false;
    try {
        read(Static::Decrypt(text));
        return true;
    } catch (const DataError& error) {
        LogError(path + fileName + ": " + error.what());
        QuarantineFile(path + fileName);
        return false;
    }
}
