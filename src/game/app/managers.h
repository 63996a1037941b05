#pragma once

// Creates the managers that outlive scenes: GameData (tables, level design and save), UIPlayerInfor and CheckLiveTime.
// Does nothing if they already exist.
void CreateManagers();
