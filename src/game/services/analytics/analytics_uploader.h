#pragma once

#include "game/core/singleton.h"

// Once a minute, sends the events that wait on the device to the server that the player has joined. Without a server
// they stay on the device.
class AnalyticsUploader : public TSingleton<AnalyticsUploader> {
public:
    void Start() override { StartCoroutine(KeepSending()); }

private:
    Coroutine KeepSending();
    PROPERTIES(TSingleton<AnalyticsUploader>)
};
