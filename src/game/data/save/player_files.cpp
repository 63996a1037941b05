#include "game/data/levels/save_load.h"
#include "game/data/static.h"
#include "platform/io/files.h"
#include "platform/io/save_files.h"
#include "platform/io/text_container.h"

namespace {

std::string Unpack(const std::string& bytes) {
    std::optional<std::string> text = UnpackText(bytes);
    if (!text) throw DataError("not a valid save file");
    return *text;
}

}   // namespace

void SaveLoad::SaveText(const std::string& path, const std::string& fileName, std::string_view text) {
    SaveFiles::WriteInBackground(path + fileName, PackText(text));
}

std::string SaveLoad::LoadText(const std::string& path, const std::string& fileName) {
    std::string text;
    SaveFiles::Read(path + fileName, [&](const std::string& bytes) { text = Unpack(bytes); });
    return text;
}

bool SaveLoad::LoadPlayerText(const std::string& fileName, const std::function<void(const std::string&)>& read) {
    SaveFiles::Flush();
    std::string path = Static::strPathSavedDataNew();
    if (IsFileMissing(path + fileName)) path = Static::strPathSavedData();
    bool wasRead = false;
    SaveFiles::Read(path + fileName, [&](const std::string& bytes) {
        std::string text = Unpack(bytes);
        if (text.empty()) return;
        read(Static::Decrypt(text));
        wasRead = true;
    });
    return wasRead;
}
