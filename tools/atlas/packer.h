#pragma once

#include <vector>

struct Size {
    int width = 0, height = 0;
};

struct Place {
    int page = 0, x = 0, y = 0;
};

struct Packing {
    std::vector<Size> pages;
    std::vector<Place> places;   // one for each size that was asked for
};

// Lays rectangles side by side on as few and small pages as it finds, none above the given side.
// Throws std::runtime_error if one of them is larger than that.
Packing Pack(const std::vector<Size>& sizes, int side);
