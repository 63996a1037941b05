/*
 * Checks the names of prefabs and pictures while a prefab is being validated, and reports an empty
 * name differently from an unknown one.
 */
#include "platform/scene/references.h"

#include "platform/graphics/page_cache.h"
#include "platform/scene/prefab.h"

namespace engine {

void AssetName::Require(bool exists, std::string_view what, Reader& reader) const {
    if (empty()) reader.Error("is required");
    else if (!exists) reader.Error("there is no " + std::string(what) + " \"" + *this + "\"");
}

void AssetName::RequirePrefab(std::string_view folder, Reader& reader) const {
    std::string prefix(folder);
    // A folder becomes part of the message: "there is no Prefabs/Effects/ prefab" and then the
    // name.
    Require(Prefab::Exists(prefix + *this), prefix.empty() ? "prefab" : prefix + " prefab", reader);
}

void SpriteName::Validate(Reader& reader) const { Require(PageCache::GetAtlas().Find(*this), "picture", reader); }

}   // namespace engine
