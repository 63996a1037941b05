#include "game/data/save/journal.h"

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"
#include "platform/io/text_container.h"

void Journal::Save(const std::string& text, int copies) const {
    Preferences::Set(key, text);
    GameData::Instance()->dataKeeper()->SaveAllData();
    Preferences::SaveInBackground([journal = *this, text, copies](bool isWritten) {
        for (int copy = 0; isWritten && copy < copies; ++copy) journal.WriteToFile(text);
    });
}

bool Journal::Load(const std::function<void(const std::string&)>& read) const {
    const std::optional<std::string> text = Pending();
    if (text && text->empty()) return false;
    if (text) {
        try {
            read(Static::Decrypt(*text));
            Save(*text);
            return true;
        } catch (const DataError& error) {
            LogError(std::string(key) + ": " + error.what());
        }
    }
    return SaveLoad::LoadPlayerText(fileName, read);
}

std::optional<std::string> Journal::Pending() const {
    SaveFiles::Flush();
    return Preferences::Has(key) ? std::optional(Preferences::Get(key, "")) : std::nullopt;
}

std::string Journal::Path() const { return Static::strPathSavedDataNew() + fileName; }

void Journal::WriteToFile(const std::string& text) const {
    SaveFiles::WriteInBackground(Path(), PackText(text), [key = key, text](bool isWritten) {
        if (!isWritten || Preferences::Get(key, "") != text) return;   // a newer text has its own write
        Preferences::Delete(key);
        Preferences::SaveSoon();
    });
}
