#pragma once

#include <cstddef>
#include <functional>

namespace engine {

// Calls `job` with each index below `count`, on this thread and a few workers, and returns when all calls have ended.
// For the main thread only. `job` must not throw.
void ParallelFor(size_t count, const std::function<void(size_t)>& job);

}   // namespace engine
