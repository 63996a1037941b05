#pragma once

#include <optional>

#include "game/services/online/save_compare.h"
#include "platform/io/json.h"

// The whole save as one JSON object, the form in which it is backed up: six records, the quests and the supply shop,
// each as a string, and a summary for the save chooser. These functions need the save to be loaded.
namespace snapshot {

void Write(Json& snapshot);
// Replaces the local save. If any part is unreadable, nothing changes and the result is false.
bool Restore(const Json& snapshot);

SaveCompare GetCurrentSaveCompare();
// What restoring the snapshot would bring, whatever the stored summary says, which others may have written. Returns
// nullopt if any part is unreadable.
std::optional<SaveCompare> GetOldSaveCompare(const Json& snapshot);

}   // namespace snapshot
