#include "game/data/save/journal.h"

#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"
#include "platform/io/text_container.h"

void Journal::Save(const std::string& text) const {
    Preferences::Set(key, text);
    GameData::Instance()->dataKeeper()->SaveAllData();
    Preferences::SaveInBackground();
    WriteToFile(text);
}

std::optional<std::string> Journal::Pending() const {
    SaveFiles::Flush();
    return Preferences::Has(key) ? std::optional(Preferences::Get(key, "")) : std::nullopt;
}

void Journal::Replay() const {
    if (const auto text = Pending()) WriteToFile(*text);
}

std::string Journal::Path() const { return Static::strPathSavedDataNew() + fileName; }

void Journal::WriteToFile(const std::string& text) const {
    SaveFiles::WriteInBackground(Path(), PackText(text), [key = key, text](bool isWritten) {
        if (!isWritten || Preferences::Get(key, "") != text) return;   // a newer text has its own write
        Preferences::Delete(key);
        Preferences::SaveSoon();
    });
}
