#pragma once

#include "packer.h"
#include "store.h"

// A picture on its way into an atlas.
struct Entry {
    const Work* work = nullptr;
    size_t number = 0;   // among the drawing's cuttings

    const Cutting& Wanted() const { return work->drawing.cuttings[number]; }
};

// Binds pictures into the pages of an atlas and writes them with their index.
class Binder {
public:
    Binder(const Store& store, std::filesystem::path folder) : store(store), folder(std::move(folder)) {}

    // Whether the folder holds this atlas, made from the same drawings.
    bool Stands(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const;
    void Bind(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const;

private:
    std::vector<Cut> Load(const std::vector<Entry>& entries) const;

    const Store& store;
    std::filesystem::path folder;
};
