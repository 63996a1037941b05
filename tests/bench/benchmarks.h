#pragma once

#include <functional>

// Each prints its figures beside their targets. It starts in a process of its own, with an empty data folder.
void MeasureStartUp();
void MeasureScreens();
void MeasureBattles();
void MeasurePictures();
void MeasureMemory();
void MeasureCrowd();
void MeasureDuels();
void MeasureDatabases();

// Runs `work` in a child process with an empty data folder, so that it leaves nothing in this one's caches. Throws
// std::runtime_error if the child fails or logs an error.
void RunIsolated(const std::function<void()>& work);
