#include "platform/ui/spinner.h"

#include "platform/scene/node.h"
#include "platform/scene/time.h"

namespace engine {

void Spinner::Animate() { GetNode()->SetTurn(ShortWay(GetNode()->Turn() + speed * Time::RealDelta())); }

COMPONENT(Spinner)

}   // namespace engine
