#pragma once

#include <cstddef>

// What some work has cost the main thread. Times are in ms, without the time for which other programs had its core.
struct Cost {
    double own = 0;       // computing, and waiting for the disk or our other threads
    double waiting = 0;   // the part of `own` without computing
    double driver = 0;    // inside the window system and the graphics driver
    double uploadedMegabytes = 0;

    Cost operator+(const Cost& other) const;
    Cost operator-(const Cost& other) const;
};

class Stopwatch {
public:
    // The cost since construction or the last lap.
    Cost Lap();

private:
    struct Reading {
        Cost cost;
        double queued;         // ms for which the thread was ready to run but had no core
        double otherThreads;   // ms of CPU time in the rest of this process
    };
    static Reading Read();

    Reading start = Read();
};

// Without a graphics card the driver does the card's work too, which is too slow for long runs.
enum class DriverWork {
    All,
    Untimed,   // all, counted as our own: reading the clocks around each of a picture's calls takes 2 ms
    Uploads,   // what a driver does on the CPU in any case: it allocates textures and copies texels
    None,      // so that the heap holds no textures
};
void SetDriverWork(DriverWork work);
