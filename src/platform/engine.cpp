#include "platform/engine.h"
