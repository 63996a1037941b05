#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/math.h"

using engine::Box;
using engine::Vec2;

// Texels from the upper left: red, green, blue, alpha, premultiplied.
struct Image {
    int width = 0, height = 0;
    std::vector<uint32_t> texels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), texels(size_t(width) * height) {}
    uint32_t& At(int x, int y) { return texels[size_t(y) * width + x]; }
    uint32_t At(int x, int y) const { return texels[size_t(y) * width + x]; }
};

// A picture to be cut out of a drawing: the whole, or one of its named groups.
struct Cutting {
    std::string name;      // "Enemies/Worker1/body"
    std::string element;   // "Worker1-body"; empty: the whole
    Vec2 pivot;            // in the drawing's pixels, y down
    bool hidden = false;   // until the game shows it: opacity 0
    float texels = 2;      // for each pixel of the drawing
};

// Edges of a nine-slice that keep their size, in pixels.
struct Borders {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// An SVG file, read as far as packing needs it.
struct Drawing {
    std::string name;   // "Enemies/Worker1"
    std::string text;
    Box frame;   // the view box, in its pixels
    Borders borders;
    std::vector<Cutting> cuttings;   // the whole first
};

std::string ReadWhole(const std::filesystem::path& file);

// Throws std::runtime_error with the file's path if something is missing.
Drawing ReadDrawing(const std::filesystem::path& file, const std::string& name);

// What is visible of a cutting, and where it lies.
struct Cut {
    int left = 0, top = 0;   // texels from the upper left corner of the drawing's frame
    Image image;
};

// All cuttings of a drawing. Parts come without their transparent borders, the whole if it is asked for so.
std::vector<Cut> Render(const Drawing& drawing, bool trimWhole);
