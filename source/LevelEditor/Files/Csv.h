#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace LevelEditor {

// Rows of cells, as spreadsheets write them. A cell with a comma, quote or line break stands in quotes.
using CsvRows = std::vector<std::vector<std::string>>;

CsvRows ReadCsv(std::string_view text);
std::string WriteCsv(const CsvRows &rows);

}
