#pragma once

#include <string>
#include <string_view>
#include <vector>

// CSV parser for published spreadsheets.
class UtilsReadCSV {
public:
    // Returns rows of cells. A quoted cell may contain separators, line breaks and doubled quotes.
    static std::vector<std::vector<std::string>> ReadCSV(std::string_view text, char separator);
    // Returns the rows below the header, up to the first one whose first cell is empty. Quotes mean nothing here.
    static std::vector<std::vector<std::string>> ReadSheet(std::string text);
};
