#pragma once

// Prints the online service's figures beside their targets. It forks, so call it before any thread is started.
void MeasureOnlineService();
