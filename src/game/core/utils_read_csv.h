#pragma once

#include <string>
#include <string_view>
#include <vector>

// Tables as published spreadsheets give them.
class UtilsReadCSV {
public:
    // Rows of cells. Cells in double quotes may hold separators, line breaks and, written twice, double quotes.
    static std::vector<std::vector<std::string>> ReadCSV(std::string_view text, char separator);
};
