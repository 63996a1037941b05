#pragma once

#include "platform/scene/references.h"

// The game's typed references, for component properties. See docs/content.md.

using BulletName = PrefabName<"Prefabs/Bullets/">;
using EffectName = PrefabName<"Prefabs/Effects/">;
using EnemyName = PrefabName<"Prefabs/Enemies/">;
using PickupName = PrefabName<"Prefabs/Items/">;

// A key of the localization tables: "btn_ok".
struct TextKey : AssetName {
    using AssetName::AssetName;
    void Validate(Reader& reader) const;
    static std::string Describe() { return "text key"; }
};
