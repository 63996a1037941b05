#pragma once

#include <vector>

#include "game/data/save/save_records.h"

// The pilot's legacy skills, stored in the user-data tree.
class UIPlayerData {
public:
    void GetSkill();
    void SaveSkill() const;
    void LoadUserData() { GetSkill(); }
    void UpdateData() { SaveSkill(); }

    std::vector<OwnedSkill> listSkill;
};
