#include "platform/ui/spinner.h"

#include "platform/scene/node.h"
#include "platform/scene/time.h"

namespace engine {

void Spinner::AnimationUpdate() {
    GetNode()->SetLocalRotation(WrapAngle(GetNode()->LocalRotation() + speed * Time::RealDelta()));
}

COMPONENT(Spinner)

}   // namespace engine
