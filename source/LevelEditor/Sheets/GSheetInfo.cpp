/*
 * Finds a sheet's CSV file in the project and hands its rows to a callback. A GSheetKeyValueInfo
 * holds both the sheet's place and its layout; MergeFrom and InjectGSheetInfo fill it from other
 * settings, and it must be valid before anything is read. ProcessGSheetKeyValueData maps the
 * header names to columns, then goes through the data rows in order. A problem comes back as text
 * beside the number of rows handled.
 */
#include "LevelEditor/Sheets/GSheetInfo.h"

#include "Foundation/Describe.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Text.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Sheets/Csv.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

size_t EnablableGSheetInfo::GetHashCode() const {
    const std::hash<std::string> hash;
    return CombineHashes(CombineHashes(hash(sheetId), hash(tabName)), enabled);
}

bool GSheetKeyValueInfo::IsValid() const {
    return GSheetInfo::IsValid() && !keyColName.empty() && !valColNames.empty() && !rawColumnStart.empty() &&
           !rawColumnEnd.empty();
}

static void Append(std::vector<std::string> &names, const std::vector<std::string> &more) {
    names.insert(names.end(), more.begin(), more.end());
}

// Lays other over this one: a text that is empty in other leaves the present one, while the value
// columns are added to those already here, duplicates included. The cleanup switch has no empty
// state, so other's is taken in any case.
void GSheetKeyValueInfo::MergeFrom(const GSheetKeyValueInfo *other) {
    if (!other)
        return;
    std::string GSheetKeyValueInfo::*const fields[] = {
        &GSheetKeyValueInfo::sheetId, &GSheetKeyValueInfo::tabName, &GSheetKeyValueInfo::keyColName,
        &GSheetKeyValueInfo::rawColumnStart, &GSheetKeyValueInfo::rawColumnEnd};
    for (const auto field : fields) {
        if (!(other->*field).empty())
            this->*field = other->*field;
    }
    Append(valColNames, other->valColNames);
    cleanupColumnName = other->cleanupColumnName;
}

// Points a layout at a sheet. The id and tab replace the target's even when empty, but the columns
// are added, so a second call on the same target lists them twice.
void InjectGSheetInfo(const GSheetInfo &source, GSheetKeyValueInfo &target,
                      const std::vector<std::string> &valueColumns) {
    target.sheetId = source.sheetId;
    target.tabName = source.tabName;
    Append(target.valColNames, valueColumns);
}

// "A" is 0, "Z" 25, "AA" 26.
static size_t ColumnIndex(std::string_view letters) {
    // Counts in base 26 with digits from 1 to 26, hence the 1 taken off at the end: "AA" gives 1,
    // then 1 * 26 + 1 = 27, so 26. Empty text would wrap round to the largest size_t; IsValid
    // rules it out for both ends of the range.
    size_t index = 0;
    for (const char letter : ToUpper(letters))
        index = index * 26 + size_t(letter - 'A' + 1);
    return index - 1;
}

std::pair<std::optional<std::string>, int32_t> ProcessGSheetKeyValueData(const GSheetKeyValueInfo &info,
                                                                         const GSheetRowHandler &handler,
                                                                         std::string_view, bool forceColumnLowerCase,
                                                                         bool injectNullIfMissing, int32_t startRow) {
    if (!info.IsValid())
        return {"The sheet's settings are incomplete", 0};
    const std::string path = "content/pexlar/sheets/" + info.sheetId + "/" + info.tabName + ".csv";
    // Both are names that users type.
    const std::optional<std::string> text =
        AssetStore::Below(path) ? FileMemory::Read(PlaceOf(path).string()) : std::nullopt;
    if (!text)
        return {"There is no sheet " + path, 0};

    const CsvRows rows = ReadCsv(*text);
    const auto nameOf = [&](std::string name) {
        if (info.cleanupColumnName)
            name = Trim(name);
        return forceColumnLowerCase ? ToLower(name) : name;
    };
    std::map<std::string, size_t> columns;
    const size_t first = ColumnIndex(info.rawColumnStart), last = ColumnIndex(info.rawColumnEnd);
    // A header row shorter than the range ends the search early. If a name occurs twice,
    // try_emplace keeps the leftmost column.
    for (size_t column = first; !rows.empty() && column <= last && column < rows.front().size(); ++column)
        columns.try_emplace(nameOf(rows.front()[column]), column);
    const auto key = columns.find(nameOf(info.keyColName));
    if (key == columns.end())
        return {path + " has no column \"" + info.keyColName + "\"", 0};

    int32_t count = 0;
    // startRow counts from 1 and row 1 is the header, so anything below 2 is raised to 2, which is
    // index 1 here. The handler gets the same count from 1.
    for (size_t row = size_t(std::max(startRow, 2) - 1); row < rows.size(); ++row) {
        const auto cellAt = [&](size_t column) { return column < rows[row].size() ? rows[row][column] : ""; };
        if (cellAt(key->second).empty())
            continue;
        Dictionary values;
        for (const std::string &wanted : info.valColNames) {
            // Values are stored under the name that nameOf returns, not as valColNames spells it,
            // so a handler must look them up in that form.
            const std::string name = nameOf(wanted);
            const auto column = columns.find(name);
            if (column != columns.end())
                values.Set(name, cellAt(column->second));
            else if (injectNullIfMissing)
                values.Set(name, nullptr);
        }
        handler(cellAt(key->second), values, int32_t(row) + 1);
        ++count;
    }
    return {std::nullopt, count};
}

void GSheetInfo::Describe(TypeDescription<GSheetInfo> type) {
    type.Fields<&GSheetInfo::sheetId, &GSheetInfo::tabName>();
}
void EnablableGSheetInfo::Describe(TypeDescription<EnablableGSheetInfo> type) {
    type.Base<GSheetInfo>().Fields<&EnablableGSheetInfo::enabled>();
}
void GSheetKeyValueInfo::Describe(TypeDescription<GSheetKeyValueInfo> type) {
    type.Base<GSheetInfo>()
        .Fields<&GSheetKeyValueInfo::keyColName, &GSheetKeyValueInfo::valColNames, &GSheetKeyValueInfo::rawColumnStart,
                &GSheetKeyValueInfo::rawColumnEnd, &GSheetKeyValueInfo::cleanupColumnName>();
}
DESCRIBED_TYPE(GSheetInfo, "LevelEditor.GSheetInfo")
DESCRIBED_TYPE(EnablableGSheetInfo, "LevelEditor.EnablableGSheetInfo")
DESCRIBED_TYPE(GSheetKeyValueInfo, "LevelEditor.GSheetKeyValueInfo")

}
