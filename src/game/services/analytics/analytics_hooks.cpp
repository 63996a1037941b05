// Start-up hooks for a hosted analytics service. Our own service needs neither, so both do nothing.

#include "game/core/singleton.h"

// Whether the hosted service has started.
class AnalyticsReadiness : public SceneSingleton<AnalyticsReadiness> {
public:
    bool IsReady() const { return false; }
    void OnCreate() override { KeepFirstInstance(); }

    PROPERTIES(SceneSingleton)
};
COMPONENT(AnalyticsReadiness)   // dormant

// The place to ask for the player's permission to track.
class IOSTrackingRequire : public Component {
    PROPERTIES(Component)
};
COMPONENT(IOSTrackingRequire)   // dormant
