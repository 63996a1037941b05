#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"

class NewMiniBoss : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(NewMiniBoss)

// The shield-bearing knight. It swings from side to side and never fires; its escort does.
class NewMiniBossBihavior : public SwingingMinibossBehavior {
    PROPERTIES(SwingingMinibossBehavior)
};
COMPONENT(NewMiniBossBihavior)
