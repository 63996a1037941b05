#pragma once

#include <malloc.h>

// The address sanitizer replaces the allocator, and with it these statistics.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();   // NOLINT(bugprone-reserved-identifier)

// Bytes that are allocated and not yet freed.
inline size_t HeapBytes() {
    if (__sanitizer_get_current_allocated_bytes) return __sanitizer_get_current_allocated_bytes();
    const struct mallinfo2 heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}
