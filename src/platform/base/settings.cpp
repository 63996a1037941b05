/*
 * Holds the one settings value that the whole engine shares; until it has been set, reading it
 * throws instead of returning blank settings.
 */
#include "platform/base/settings.h"

#include <optional>
#include <stdexcept>

namespace engine {

namespace {

constinit std::optional<EngineSettings> current;

}   // namespace

void SetEngineSettings(EngineSettings settings) { current = std::move(settings); }

const EngineSettings& GetEngineSettings() {
    if (!current) throw std::logic_error("the engine was used before SetEngineSettings");
    return *current;
}

}   // namespace engine
