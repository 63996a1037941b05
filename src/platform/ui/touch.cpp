#include "platform/ui/touch.h"

void Touch::Route() {}
