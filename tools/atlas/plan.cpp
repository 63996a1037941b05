#include "plan.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace {

// * stands for any text within one name, ** for any at all.
bool Fits(std::string_view pattern, std::string_view text) {
    if (pattern.empty()) return text.empty();
    if (pattern[0] != '*') return !text.empty() && pattern[0] == text[0] && Fits(pattern.substr(1), text.substr(1));
    bool deep = pattern.starts_with("**");
    std::string_view rest = pattern.substr(deep ? 2 : 1);
    for (size_t length = 0;; ++length) {
        if (Fits(rest, text.substr(length))) return true;
        if (length == text.size() || (!deep && text[length] == '/')) return false;
    }
}

bool Fits(const std::vector<std::string>& patterns, const std::string& text) {
    return std::any_of(patterns.begin(), patterns.end(), [&](const auto& pattern) { return Fits(pattern, text); });
}

}   // namespace

Plan::Plan(const std::filesystem::path& file) {
    std::ifstream stream(file);
    std::string line, word;
    for (int number = 1; std::getline(stream, line); ++number) {
        std::istringstream words(line.substr(0, line.find('#')));
        bool continued = line.starts_with(' ');
        if (!(words >> word)) continue;
        try {
            if (!continued) {
                rules.push_back({.keyword = word});
                if (word != "whole" && !(words >> rules.back().value)) throw std::runtime_error("a value is missing");
                if (word == "atlas") {
                    int side = 0;
                    words >> side;
                    atlases.push_back({rules.back().value, side});
                    rules.back().atlas = atlases.size() - 1;
                }
                Check(rules.back());
            } else if (rules.empty()) {
                throw std::runtime_error("nothing to go on with");
            } else {
                rules.back().patterns.push_back(word);
            }
        } catch (const std::exception& fault) {
            throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + fault.what());
        }
        while (words >> word) rules.back().patterns.push_back(word);
    }
    if (atlases.empty()) throw std::runtime_error(file.string() + ": no atlas in it");
}

void Plan::Check(const Rule& rule) const {
    const auto& [keyword, value, patterns, atlas] = rule;
    bool known = keyword == "whole" || (keyword == "tile" && (value == "down" || value == "across")) ||
                 (keyword == "unit" && (value == "canvas" || std::stof(value) > 0)) ||
                 (keyword == "texels" && std::stof(value) > 0) || (keyword == "atlas" && atlases[atlas].side >= 64);
    if (!known) throw std::runtime_error("can't read " + keyword + " " + value);
}

Treatment Plan::For(const std::string& drawing) const {
    Treatment treatment;
    for (const Rule& rule : rules) {
        if (rule.keyword == "atlas" || !Fits(rule.patterns, drawing)) continue;
        if (rule.keyword == "unit") {
            treatment.onCanvas = rule.value == "canvas";
            treatment.unit = treatment.onCanvas ? 1 : std::stof(rule.value);
        }
        if (rule.keyword == "whole") treatment.whole = true;
        if (rule.keyword == "tile") (rule.value == "down" ? treatment.tilesDown : treatment.tilesAcross) = true;
    }
    return treatment;
}

float Plan::Texels(const std::string& picture) const {
    float texels = 2;
    for (const Rule& rule : rules) {
        if (rule.keyword == "texels" && Fits(rule.patterns, picture)) texels = std::stof(rule.value);
    }
    return texels;
}

size_t Plan::AtlasOf(const std::string& picture) const {
    for (auto rule = rules.rbegin(); rule != rules.rend(); ++rule) {
        if (rule->keyword == "atlas" && Fits(rule->patterns, picture)) return rule->atlas;
    }
    throw std::runtime_error("no atlas takes the picture " + picture);
}
