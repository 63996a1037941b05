#pragma once

#include <filesystem>
#include <string>
#include <vector>

// How a drawing is imported.
struct ImportSettings {
    float unit = 100;                                          // SVG pixels per game unit
    bool onCanvas = false;                                     // measured in canvas units
    bool whole = false;                                        // don't split its groups into parts
    bool tilesVertically = false, tilesHorizontally = false;   // repeats seamlessly
};

// The packing rules of Resources/Art/atlases.txt, which documents its own format.
class AtlasRules {
public:
    // Throws std::runtime_error with file and line.
    explicit AtlasRules(const std::filesystem::path& file);

    struct AtlasInfo {
        std::string name;
        int maxSize = 0;   // maximum page width and height, in texels
    };
    const std::vector<AtlasInfo>& Atlases() const { return atlases; }

    ImportSettings SettingsFor(const std::string& drawing) const;
    // Returns the texels per SVG pixel; a part may have more than the whole drawing.
    float TexelsPerPixel(const std::string& region) const;
    // Returns the index of a region's atlas, and adds the atlas if the rule gives each drawing its own. Throws if no rule
    // matches.
    size_t AtlasOf(const std::string& region, const std::string& drawing);

private:
    struct Rule {
        std::string keyword, value;
        std::vector<std::string> patterns;
        size_t atlas = 0;
    };
    void Check(const Rule& rule) const;

    std::vector<Rule> rules;
    std::vector<AtlasInfo> atlases;
};
