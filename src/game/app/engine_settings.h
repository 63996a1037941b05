#pragma once

#include "platform/base/settings.h"

// Skyrovant's title, folders, fonts and UI colours, for SetEngineSettings.
EngineSettings GameEngineSettings();
