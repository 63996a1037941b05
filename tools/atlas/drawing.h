#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

using engine::Rect;
using engine::Vec2;

// Premultiplied RGBA texels, row by row from the top left.
struct Image {
    int width = 0, height = 0;
    std::vector<uint32_t> texels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), texels(size_t(width) * height) {}
    uint32_t& At(int x, int y) { return texels[size_t(y) * width + x]; }
    uint32_t At(int x, int y) const { return texels[size_t(y) * width + x]; }
};

// A part of a drawing that becomes one atlas region: the whole drawing or one of its named groups.
struct Region {
    std::string name;      // "Enemies/Worker1/body"
    std::string element;   // "Worker1-body"; empty for the whole drawing
    Vec2 pivot;            // in SVG pixels, y down
    bool hidden = false;   // opacity 0 in the SVG: hidden until the game shows it
    float texelsPerPixel = 2;
};

// Nine-slice borders, in SVG pixels.
struct Borders {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// An SVG file and the metadata that packing needs.
struct Drawing {
    std::string name;   // "Enemies/Worker1"
    std::string text;
    Rect viewBox;   // in SVG pixels
    Borders borders;
    std::vector<Region> regions;   // the whole drawing comes first
};

std::string ReadFile(const std::filesystem::path& file);

// Throws std::runtime_error with the file's path if something is missing.
Drawing ReadDrawing(const std::filesystem::path& file, const std::string& name);

// A rasterized region and its offset.
struct Raster {
    int left = 0, top = 0;   // texels from the top left corner of the view box
    Image image;
};

// Rasterizes all regions of a drawing. Parts are always trimmed of transparent borders, the whole only on request.
std::vector<Raster> Render(const Drawing& drawing, bool trimWhole);
