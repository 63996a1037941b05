#pragma once

#include "patch.h"
#include "score.h"

#include <filesystem>
#include <variant>

struct SoundDefinition {
    std::variant<Patch, Score> content;
    std::string source;   // the text of all files read, including instruments
};

// Reads a patch, or a score if the file has "tracks". Instruments are loaded from the sibling folder "Instruments".
// Throws std::runtime_error naming the offending key; unknown keys are errors.
SoundDefinition ReadDefinition(const std::filesystem::path& file);

std::string ReadFile(const std::filesystem::path& file);
