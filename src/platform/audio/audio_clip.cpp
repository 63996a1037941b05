/*
 * Checks sound names as they are read: a name must be found under Sounds/ or Music/, while an
 * empty one is accepted without a lookup.
 */
#include "platform/audio/audio_clip.h"

#include "platform/audio/sound_library.h"

namespace engine {

bool AudioClip::Exists() const {
    return !SoundLibrary::List("Sounds/", name).empty() || !SoundLibrary::List("Music/", name).empty();
}

void ReadValue(const Json& from, AudioClip& value, Reader& reader) {
    ReadValue(from, value.name, reader);
    if (!value.IsEmpty() && !value.Exists()) reader.Error("unknown sound \"" + value.name + "\"");
}

}   // namespace engine
