#pragma once

#include "game/core/singleton.h"

// Sends the events that wait on the device to the server that the player has joined: once a minute, and when the game is
// closed. Without a server they stay on the device.
class AnalyticsUploader : public TSingleton<AnalyticsUploader> {
public:
    void Start() override { StartCoroutine(KeepSending()); }
    void OnQuit() override;

private:
    Coroutine KeepSending();
    void Send();
    void OnAnswer(bool isStored, size_t end);

    bool isSending = false, isQuitting = false;
    PROPERTIES(TSingleton<AnalyticsUploader>)
};
