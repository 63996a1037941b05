#include "enemies/attack.h"

void Attack::Action(const Order&) {}

COMPONENT(Attack)
