#include "game/core/references.h"

#include "game/core/localization_manager.h"

// The content test makes sure that the other languages have every English key.
void TextKey::Validate(Reader& reader) const {
    static const auto texts = Localization::LoadTable("Data/Localization/English");
    static const auto sentences = Localization::LoadTable("Data/Localization/Sentences/English");
    Require(texts.contains(*this) || sentences.contains(*this), "text key", reader);
}
