/*
 * Turns CSV text into rows of strings with two independent parsers. ReadCSV scans the text once,
 * cuts cells out by position and unquotes each one afterwards. ReadSheet works line by line
 * through string streams.
 */
#include "game/core/utils_read_csv.h"

#include <sstream>

namespace {

// Strips the enclosing quotes and collapses doubled ones.
std::string Unquote(std::string_view cell) {
    if (cell.size() >= 2 && cell.front() == '"' && cell.back() == '"') cell = cell.substr(1, cell.size() - 2);
    std::string result;
    for (size_t index = 0; index < cell.size(); ++index) {
        result += cell[index];
        // Keeps the first quote of a pair and skips the second, so a ""b"" becomes a "b".
        if (cell.substr(index, 2) == "\"\"") ++index;
    }
    return result;
}

}   // namespace

std::vector<std::vector<std::string>> UtilsReadCSV::ReadCSV(std::string_view text, char separator) {
    std::vector<std::vector<std::string>> rows;
    bool inQuotes = false, newRow = true;
    size_t start = 0;
    auto endCell = [&](size_t end) {
        // A row is created only together with its first cell, so a line break at the very end adds
        // no empty row.
        if (newRow) rows.emplace_back();
        rows.back().push_back(Unquote(text.substr(start, end - start)));
        newRow = false;
    };
    for (size_t index = 0; index < text.size(); ++index) {
        char c = text[index];
        if (c == '"') inQuotes = !inQuotes;   // a doubled quote toggles twice
        if (inQuotes || (c != '\n' && c != separator)) continue;
        endCell(index);
        start = index + 1;
        newRow = c == '\n';
    }
    if (start < text.size()) endCell(text.size());
    return rows;
}

std::vector<std::vector<std::string>> UtilsReadCSV::ReadSheet(std::string text) {
    // Otherwise Windows line ends would leave a carriage return in each row's last cell, and a
    // blank line would not end the table.
    std::erase(text, '\r');
    std::vector<std::vector<std::string>> rows;
    std::istringstream lines(text);
    std::string line;
    std::getline(lines, line);   // the header
    while (std::getline(lines, line) && !line.empty() && line.front() != ',') {
        std::vector<std::string>& cells = rows.emplace_back();
        std::istringstream rest(line + ',');   // or an empty last cell would be lost
        for (std::string cell; std::getline(rest, cell, ',');) cells.push_back(cell);
    }
    return rows;
}
