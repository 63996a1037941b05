#include "platform/graphics/view.h"

void View::TellVisible() {}
void View::Draw() {}
