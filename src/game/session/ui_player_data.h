#pragma once

#include <vector>

#include "game/data/save/save_records.h"

// The older skills of the pilot, in the user-data tree.
class UIPlayerData {
public:
    void GetSkill();
    void SaveSkill() const;
    void LoadUserData() { GetSkill(); }
    void UpdateData() { SaveSkill(); }

    std::vector<OwnedSkill> listSkill;
};
