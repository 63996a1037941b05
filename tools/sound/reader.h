#pragma once

#include "patch.h"
#include "score.h"

#include <filesystem>
#include <variant>

struct Text {
    std::variant<Patch, Score> content;
    std::string source;   // all that was read for it, instruments included
};

// Reads a patch, or a score when it has tracks. Instruments stand in the folder "Instruments" beside the text's own.
// Throws std::runtime_error that names the key at fault; a key that nobody knows is a fault too.
Text ReadText(const std::filesystem::path& file);

std::string ReadFile(const std::filesystem::path& file);
