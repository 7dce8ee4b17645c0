/*
 * Converts between CSV text and rows of cells. ReadCsv goes through the text once and tracks
 * whether it is inside quotes, where commas and line breaks belong to the cell; WriteCsv adds
 * quotes only where reading needs them.
 */
#include "LevelEditor/Files/Csv.h"

#include "Foundation/Text.h"

namespace LevelEditor {

CsvRows ReadCsv(std::string_view text) {
    CsvRows rows;
    std::vector<std::string> row;
    std::string cell;
    bool isQuoted = false;
    const auto endRow = [&] {
        row.push_back(std::exchange(cell, {}));
        rows.push_back(std::exchange(row, {}));
    };
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        // Must be tested before the single quote: in "a""b" the doubled quote adds one quote to
        // the cell, and the cell stays open.
        if (c == '"' && isQuoted && text.substr(i + 1).starts_with('"'))
            cell += text[++i];
        else if (c == '"')
            isQuoted = !isQuoted;
        else if (isQuoted)
            cell += c;
        else if (c == ',')
            row.push_back(std::exchange(cell, {}));
        else if (c == '\n')
            endRow();
        else if (c != '\r')
            cell += c;
    }
    // Ends a last row that has no line break. After a final line break both are empty, so no extra
    // row appears.
    if (!cell.empty() || !row.empty())
        endRow();
    return rows;
}

std::string WriteCsv(const CsvRows &rows) {
    std::string text;
    for (const std::vector<std::string> &row : rows) {
        for (size_t i = 0; i < row.size(); ++i) {
            text += i > 0 ? "," : "";
            const bool isPlain = row[i].find_first_of(",\"\r\n") == std::string::npos;
            text += isPlain ? row[i] : "\"" + Replace(row[i], "\"", "\"\"") + "\"";
        }
        text += "\n";
    }
    return text;
}

}
