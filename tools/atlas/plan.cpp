#include "plan.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace {

// Glob matching: * matches within one path segment, ** across segments.
bool Matches(std::string_view pattern, std::string_view text) {
    if (pattern.empty()) return text.empty();
    if (pattern[0] != '*') return !text.empty() && pattern[0] == text[0] && Matches(pattern.substr(1), text.substr(1));
    bool deep = pattern.starts_with("**");
    std::string_view rest = pattern.substr(deep ? 2 : 1);
    for (size_t length = 0;; ++length) {
        if (Matches(rest, text.substr(length))) return true;
        if (length == text.size() || (!deep && text[length] == '/')) return false;
    }
}

bool Matches(const std::vector<std::string>& patterns, const std::string& text) {
    return std::any_of(patterns.begin(), patterns.end(), [&](const auto& pattern) { return Matches(pattern, text); });
}

}   // namespace

AtlasRules::AtlasRules(const std::filesystem::path& file) {
    std::ifstream stream(file);
    std::string line, word;
    for (int lineNumber = 1; std::getline(stream, line); ++lineNumber) {
        std::istringstream words(line.substr(0, line.find('#')));
        bool continued = line.starts_with(' ');
        if (!(words >> word)) continue;
        try {
            if (!continued) {
                rules.push_back({.keyword = word});
                if (word != "whole" && !(words >> rules.back().value)) throw std::runtime_error("a value is missing");
                if (word == "atlas") {
                    int maxSize = 0;
                    words >> maxSize;
                    atlases.push_back({rules.back().value, maxSize});
                    rules.back().atlas = atlases.size() - 1;
                }
                Check(rules.back());
            } else if (rules.empty()) {
                throw std::runtime_error("continuation line without a rule");
            } else {
                rules.back().patterns.push_back(word);
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ":" + std::to_string(lineNumber) + ": " + error.what());
        }
        while (words >> word) rules.back().patterns.push_back(word);
    }
    if (atlases.empty()) throw std::runtime_error(file.string() + ": no atlas defined");
}

void AtlasRules::Check(const Rule& rule) const {
    const auto& [keyword, value, patterns, atlas] = rule;
    bool valid = keyword == "whole" || (keyword == "tile" && (value == "down" || value == "across")) ||
                 (keyword == "unit" && (value == "canvas" || std::stof(value) > 0)) ||
                 (keyword == "texels" && std::stof(value) > 0) || (keyword == "atlas" && atlases[atlas].maxSize >= 64);
    if (!valid) throw std::runtime_error("invalid rule: " + keyword + " " + value);
}

ImportSettings AtlasRules::SettingsFor(const std::string& drawing) const {
    ImportSettings settings;
    for (const Rule& rule : rules) {
        if (rule.keyword == "atlas" || !Matches(rule.patterns, drawing)) continue;
        if (rule.keyword == "unit") {
            settings.onCanvas = rule.value == "canvas";
            settings.unit = settings.onCanvas ? 1 : std::stof(rule.value);
        }
        if (rule.keyword == "whole") settings.whole = true;
        if (rule.keyword == "tile")
            (rule.value == "down" ? settings.tilesVertically : settings.tilesHorizontally) = true;
    }
    return settings;
}

float AtlasRules::TexelsPerPixel(const std::string& region) const {
    float texels = 2;
    for (const Rule& rule : rules) {
        if (rule.keyword == "texels" && Matches(rule.patterns, region)) texels = std::stof(rule.value);
    }
    return texels;
}

size_t AtlasRules::AtlasOf(const std::string& region, const std::string& drawing) {
    for (auto rule = rules.rbegin(); rule != rules.rend(); ++rule) {
        if (rule->keyword != "atlas" || !Matches(rule->patterns, region)) continue;
        if (rule->value != "each") return rule->atlas;
        std::string name = drawing;
        std::ranges::replace(name, '/', '.');
        auto found = std::ranges::find(atlases, name, &AtlasInfo::name);
        if (found != atlases.end()) return static_cast<size_t>(found - atlases.begin());
        atlases.push_back({name, atlases[rule->atlas].maxSize});
        return atlases.size() - 1;
    }
    throw std::runtime_error("no atlas rule matches " + region);
}
