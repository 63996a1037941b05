#pragma once

// All that the game's files need of the engine; precompiled.

#include "platform/contact/contacts.h"
#include "platform/log.h"
#include "platform/math.h"
#include "platform/scene/stage.h"
#include "platform/scene/tween.h"
#include "platform/storage/record.h"
