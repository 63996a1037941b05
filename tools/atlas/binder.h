#pragma once

#include "packer.h"
#include "store.h"

// One region to be packed into an atlas.
struct Entry {
    const Source* source = nullptr;
    size_t regionIndex = 0;   // index into Drawing::regions

    const Region& GetRegion() const { return source->drawing.regions[regionIndex]; }
};

// Packs regions into atlas pages and writes the pages and their index.
class AtlasWriter {
public:
    AtlasWriter(const RasterCache& cache, std::filesystem::path folder) : cache(cache), folder(std::move(folder)) {}

    // Returns whether the folder already holds this atlas, built from the same inputs.
    bool IsUpToDate(const AtlasRules::AtlasInfo& atlas, const std::vector<Entry>& entries) const;
    void Write(const AtlasRules::AtlasInfo& atlas, const std::vector<Entry>& entries) const;

private:
    std::vector<Raster> Load(const std::vector<Entry>& entries) const;

    const RasterCache& cache;
    std::filesystem::path folder;
};
