#pragma once

#include <filesystem>
#include <string>
#include <vector>

// How a drawing is taken.
struct Treatment {
    float unit = 100;                              // pixels of the drawing that make one unit of the game
    bool onCanvas = false;                         // measured in canvas units
    bool whole = false;                            // its groups are no pictures of their own
    bool tilesDown = false, tilesAcross = false;   // laid in rows without a seam
};

// The people's side of packing: Resources/Art/atlases.txt, which says itself how it is written.
class Plan {
public:
    // Throws std::runtime_error with file and line.
    explicit Plan(const std::filesystem::path& file);

    struct AtlasRow {
        std::string name;
        int side = 0;   // texels, the most that a page may measure
    };
    const std::vector<AtlasRow>& Atlases() const { return atlases; }

    Treatment For(const std::string& drawing) const;
    // For each pixel of the drawing; its parts may have more than the whole.
    float Texels(const std::string& picture) const;
    // The number of the atlas that a picture goes to. Throws if no line names it.
    size_t AtlasOf(const std::string& picture) const;

private:
    struct Rule {
        std::string keyword, value;
        std::vector<std::string> patterns;
        size_t atlas = 0;
    };
    void Check(const Rule& rule) const;

    std::vector<Rule> rules;
    std::vector<AtlasRow> atlases;
};
