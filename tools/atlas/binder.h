#pragma once

#include "store.h"

// A picture on its way into an atlas.
struct Entry {
    const Work* work = nullptr;
    size_t cutting = 0;
};

// Binds pictures into the pages of an atlas and writes them with their index, unless that stands already.
class Binder {
public:
    Binder(const Store& store, std::filesystem::path folder) : store(store), folder(std::move(folder)) {}

    bool Stands(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const;
    void Bind(const Plan::AtlasRow& atlas, const std::vector<Entry>& entries) const;

private:
    const Store& store;
    std::filesystem::path folder;
};
