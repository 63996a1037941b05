#include "platform/graphics/view.h"

void View::TellVisible() {}
void View::Draw() {}
std::vector<Visual*> View::OnCanvas() { return {}; }
