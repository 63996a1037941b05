#pragma once

#include <filesystem>

#include "drawing.h"
#include "plan.h"

// A content hash.
class Fingerprint {
public:
    Fingerprint& Add(std::string_view text);
    template <typename Number>
    Fingerprint& AddNumber(Number number) {
        return Add({reinterpret_cast<const char*>(&number), sizeof(number)});
    }
    std::string Hex() const;

private:
    uint64_t value = 14695981039346656037u;   // FNV-1a
};

// A drawing with its import settings.
struct Source {
    Drawing drawing;
    ImportSettings settings;
    std::string fingerprint;
};

// Writes to a temporary file and renames it, so an interrupted build leaves no partial file.
void WriteFileAtomically(const std::filesystem::path& file, std::string_view content);

std::string Compress(const uint32_t* texels, size_t count);

// Disk cache of rasterized drawings, so that only changed ones are rasterized again.
class RasterCache {
public:
    explicit RasterCache(std::filesystem::path folder) : folder(std::move(folder)) {}

    void Prepare(const Source& source) const;   // rasterizes the drawing unless it is cached
    std::vector<Raster> Load(const Source& source) const;

private:
    std::filesystem::path folder;
};
