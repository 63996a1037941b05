#include "game/core/utils_read_csv.h"

namespace {

// Without the quotes around it, and with one in place of two.
std::string Clean(std::string_view cell) {
    if (cell.size() >= 2 && cell.front() == '"' && cell.back() == '"') cell = cell.substr(1, cell.size() - 2);
    std::string clean;
    for (size_t index = 0; index < cell.size(); ++index) {
        clean += cell[index];
        if (cell.substr(index, 2) == "\"\"") ++index;
    }
    return clean;
}

}   // namespace

std::vector<std::vector<std::string>> UtilsReadCSV::ReadCSV(std::string_view text, char separator) {
    std::vector<std::vector<std::string>> rows;
    bool inQuotes = false, newRow = true;
    size_t start = 0;
    auto endCell = [&](size_t end) {
        if (newRow) rows.emplace_back();
        rows.back().push_back(Clean(text.substr(start, end - start)));
        newRow = false;
    };
    for (size_t index = 0; index < text.size(); ++index) {
        char letter = text[index];
        if (letter == '"') inQuotes = !inQuotes;   // two in a row change nothing
        if (inQuotes || (letter != '\n' && letter != separator)) continue;
        endCell(index);
        start = index + 1;
        newRow = letter == '\n';
    }
    if (start < text.size()) endCell(text.size());
    return rows;
}
