#pragma once

#include <filesystem>

#include "drawing.h"
#include "plan.h"

// Tells one content from another.
class Fingerprint {
public:
    Fingerprint& Add(std::string_view text);
    template <typename Number>
    Fingerprint& AddNumber(Number number) {
        return Add({reinterpret_cast<const char*>(&number), sizeof(number)});
    }
    std::string Text() const;

private:
    uint64_t value = 14695981039346656037u;   // FNV-1a
};

// A drawing as the plan treats it.
struct Work {
    Drawing drawing;
    Treatment treatment;
    std::string fingerprint;
};

// Writes to a new file and renames it, so that a build that is stopped leaves nothing half-written.
void WriteWhole(const std::filesystem::path& file, std::string_view content);

std::string Compress(const uint32_t* texels, size_t count);

// Rendered drawings, kept between builds: only what changed is rendered again.
class Store {
public:
    explicit Store(std::filesystem::path folder) : folder(std::move(folder)) {}

    void Prepare(const Work& work) const;   // renders it if it isn't there
    std::vector<Cut> Load(const Work& work) const;

private:
    std::filesystem::path folder;
};
