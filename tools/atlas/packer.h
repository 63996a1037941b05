#pragma once

#include <vector>

struct Size {
    int width = 0, height = 0;
};

struct Placement {
    int page = 0, x = 0, y = 0;
};

struct Packing {
    std::vector<Size> pages;
    std::vector<Placement> placements;   // one per input size, in order
};

// Packs rectangles into as few and as small pages as it can, none wider or higher than `maxSize`. Throws
// std::runtime_error if a rectangle is larger than that.
Packing Pack(const std::vector<Size>& sizes, int maxSize);
