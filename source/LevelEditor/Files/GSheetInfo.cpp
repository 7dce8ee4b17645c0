/*
 * Reads and changes spreadsheet tabs that are kept as CSV files. SheetFile loads a tab, finds the
 * columns in the range that the info gives, and stores a problem instead of throwing, so its users
 * test that first. The updating functions change the rows in memory, and Write then replaces the
 * whole file. AppendGSheetRows does without SheetFile, as its tab may not exist yet. Rows have
 * indices from 0 in memory, but callers count them from 1, so numbers are converted on the way in
 * and out.
 */
#include "LevelEditor/Files/GSheetInfo.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/ByteOrderMark.h"
#include "Foundation/Describe.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/Csv.h"
#include "LevelEditor/Files/ProjectPaths.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

// The switch is part of the hash, so turning a sheet on or off changes it.
size_t EnablableGSheetInfo::GetHashCode() const {
    const std::hash<std::string> hash;
    return CombineHashes(CombineHashes(hash(sheetId), hash(tabName)), enabled);
}

// An info without value columns is invalid, but requiredColNames may be empty.
bool GSheetKeyValueInfo::IsValid() const {
    return GSheetInfo::IsValid() && !keyColName.empty() && !valColNames.empty() && !rawColumnStart.empty() &&
           !rawColumnEnd.empty();
}

static void Append(std::vector<std::string> &names, const std::vector<std::string> &more) {
    names.insert(names.end(), more.begin(), more.end());
}

// Texts of other win unless they are empty: "a" merged with "" stays "a", with "b" it becomes "b".
// Value columns are appended, so a name in both lists is there twice. requiredColNames stays as it
// was.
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
    // A bool has no empty state that could mean "not set", so the value of other wins in any case.
    cleanupColumnName = other->cleanupColumnName;
}

// Unlike MergeFrom, this overwrites the names of sheet and tab even with empty ones. The key
// column and the range of the target stay.
void InjectGSheetInfo(const GSheetInfo &source, GSheetKeyValueInfo &target,
                      const std::vector<std::string> &valueColumns) {
    target.sheetId = source.sheetId;
    target.tabName = source.tabName;
    Append(target.valColNames, valueColumns);
}

// "A" is 0, "Z" 25, "AA" 26.
static size_t ColumnIndex(std::string_view letters) {
    // Digits run from 1 to 26, as there is no letter for zero. "AA" gives 1, then 1 * 26 + 1 = 27,
    // and less 1 that is 26. An empty text would wrap around to the largest size_t; SheetFile
    // rules it out with IsValid.
    size_t index = 0;
    for (const char letter : ToUpper(letters))
        index = index * 26 + size_t(letter - 'A' + 1);
    return index - 1;
}

namespace {

std::string PathOf(const GSheetInfo &info) {
    return "content/pexlar/sheets/" + info.sheetId + "/" + info.tabName + ".csv";
}

// Checks the path first, as users type the names of sheet and tab.
std::optional<std::string> TextOf(const std::string &path) {
    return AssetStore::Below(path) ? FileMemory::Read(PlaceOf(path).string()) : std::nullopt;
}

// One tab of a spreadsheet, as its file has it, and the places of the columns that tools read.
class SheetFile {
public:
    // If this sets a problem, the key column isn't known and the rows may be missing, so nothing
    // else may be used then.
    SheetFile(const GSheetKeyValueInfo &info, bool forceColumnLowerCase)
        : path(PathOf(info)), cleanupColumnName(info.cleanupColumnName), forceColumnLowerCase(forceColumnLowerCase) {
        if (!info.IsValid()) {
            problem = "The sheet's settings are incomplete";
            return;
        }
        const std::optional<std::string> text = TextOf(path);
        if (!text) {
            problem = "There is no sheet " + path;
            return;
        }
        if (text->starts_with(ByteOrderMark))
            mark = ByteOrderMark;
        rows = ReadCsv(WithoutByteOrderMark(*text));
        const size_t first = ColumnIndex(info.rawColumnStart), last = ColumnIndex(info.rawColumnEnd);
        // Both ends of the range belong to it. If two names are equal after NameOf, such as "Id"
        // and " Id" with cleanup, try_emplace keeps the column further left.
        for (size_t column = first; !rows.empty() && column <= last && column < rows.front().size(); ++column)
            columns.try_emplace(NameOf(rows.front()[column]), column);
        // The key column comes first, so it is also the first to be reported. An empty file has no
        // columns and ends up with that problem.
        std::vector<std::string> needed{info.keyColName};
        Append(needed, info.requiredColNames);
        // A value column that is nowhere in the tab is no error. One to the right of the range is:
        // it becomes a needed column, which the search below then can't find.
        for (size_t column = last + 1; !rows.empty() && column < rows.front().size(); ++column) {
            if (std::ranges::count(info.valColNames, rows.front()[column]) > 0)
                needed.push_back(rows.front()[column]);
        }
        const auto missing =
            std::ranges::find_if_not(needed, [this](const auto &name) { return FindColumn(name).has_value(); });
        if (missing == needed.end())
            keyColumn = *FindColumn(info.keyColName);
        else
            problem = Format("{0} has no column \"{1}\" in {2} to {3}, which is what is read", path, *missing,
                             info.rawColumnStart, info.rawColumnEnd);
    }

    // Used for the names in the file and for those that callers ask for, so both sides change in
    // the same way and still match.
    std::string NameOf(std::string name) const {
        if (cleanupColumnName)
            name = Trim(name);
        return forceColumnLowerCase ? ToLower(name) : name;
    }
    std::optional<size_t> FindColumn(const std::string &name) const {
        const auto column = columns.find(NameOf(name));
        return column == columns.end() ? std::nullopt : std::optional(column->second);
    }
    // Rows may be shorter than the row of names; the cells they lack count as empty.
    std::string CellAt(size_t row, size_t column) const { return column < rows[row].size() ? rows[row][column] : ""; }
    std::string KeyOf(size_t row) const { return CellAt(row, keyColumn); }
    // Does nothing if the tab has no such column.
    void SetCell(size_t row, const std::string &name, const std::string &text) {
        const std::optional<size_t> column = FindColumn(name);
        if (!column)
            return;
        // Widens a short row first: to set column 4 in a row of 2 cells, it grows to 5.
        rows[row].resize(std::max(rows[row].size(), *column + 1));
        rows[row][*column] = text;
    }

    const std::string path;
    std::optional<std::string> problem;
    // The file's byte order mark. Some spreadsheets need it to recognise their own files.
    std::string_view mark;
    CsvRows rows;
    // The indices of the columns that tools read, by name.
    std::map<std::string, size_t> columns;

private:
    const bool cleanupColumnName, forceColumnLowerCase;
    size_t keyColumn = 0;
};

}

std::pair<std::optional<std::string>, int32_t> ProcessGSheetKeyValueData(const GSheetKeyValueInfo &info,
                                                                         const GSheetRowHandler &handler,
                                                                         std::string_view, bool forceColumnLowerCase,
                                                                         bool injectNullIfMissing, int32_t startRow) {
    const SheetFile tab(info, forceColumnLowerCase);
    if (tab.problem)
        return {tab.problem, 0};
    int32_t count = 0;
    // A startRow of 5 is index 4. Anything below 2 becomes index 1, so the names are never handed
    // out as values.
    for (size_t row = size_t(std::max(startRow, 2) - 1); row < tab.rows.size(); ++row) {
        const std::string key = tab.KeyOf(row);
        // Rows without a key don't reach the handler and don't count.
        if (key.empty())
            continue;
        Dictionary values;
        for (const std::string &wanted : info.valColNames) {
            // An empty cell gives an empty text; only a column that isn't there gives null or
            // nothing. The names that the handler sees have gone through NameOf, so they may be in
            // lower case.
            if (const std::optional<size_t> column = tab.FindColumn(wanted))
                values.Set(tab.NameOf(wanted), tab.CellAt(row, *column));
            else if (injectNullIfMissing)
                values.Set(tab.NameOf(wanted), nullptr);
        }
        handler(key, values, int32_t(row) + 1);
        ++count;
    }
    return {std::nullopt, count};
}

// Starts with the columns in the range and takes away the key and the value columns. Text outside
// the range isn't reported, and a sheet with a problem gives an empty map, just like one without
// stray texts.
std::map<int32_t, std::vector<std::string>> ColumnsNobodyReads(const GSheetKeyValueInfo &info) {
    const SheetFile tab(info, false);
    std::map<int32_t, std::vector<std::string>> namesByRow;
    if (tab.problem)
        return namesByRow;
    std::map<std::string, size_t> unread = tab.columns;
    unread.erase(tab.NameOf(info.keyColName));
    for (const std::string &wanted : info.valColNames)
        unread.erase(tab.NameOf(wanted));
    for (size_t row = 1; row < tab.rows.size(); ++row) {
        for (const auto &[name, column] : unread) {
            if (!tab.CellAt(row, column).empty())
                namesByRow[int32_t(row) + 1].push_back(name);
        }
    }
    return namesByRow;
}

static std::optional<std::string> Write(const std::string &path, std::string_view mark, const CsvRows &rows) {
    const std::optional<std::filesystem::path> place = PlaceToWrite(path);
    if (!place)
        return path + " leads out of the content";
    try {
        // The rows were read without the byte order mark, so it has to be put back in front.
        WriteFile(*place, std::string(mark) + WriteCsv(rows));
    } catch (const FileError &error) {
        return error.Message();
    }
    return std::nullopt;
}

std::optional<std::string> UpdateGSheetRows(const GSheetKeyValueInfo &info, const GSheetCells &cellsByKey) {
    SheetFile tab(info, false);
    if (tab.problem)
        return tab.problem;
    // Kept for comparison, so that the file isn't touched if the cells already have these texts.
    const CsvRows before = tab.rows;
    for (size_t row = 1; row < tab.rows.size(); ++row) {
        const auto cells = cellsByKey.find(tab.KeyOf(row));
        if (cells == cellsByKey.end())
            continue;
        for (const auto &[name, text] : cells->second)
            tab.SetCell(row, name, text);
    }
    return tab.rows == before ? std::nullopt : Write(tab.path, tab.mark, tab.rows);
}

std::optional<std::string> UpdateGSheetColumn(const GSheetKeyValueInfo &info, const std::string &column,
                                              const std::map<int32_t, std::string> &textsByRow) {
    SheetFile tab(info, false);
    if (tab.problem)
        return tab.problem;
    for (const auto &[row, text] : textsByRow) {
        // Skips the row of names and numbers past the end: in a tab of 10 rows, 2 to 10 are taken.
        if (row > 1 && row <= std::ssize(tab.rows))
            tab.SetCell(size_t(row - 1), column, text);
    }
    return Write(tab.path, tab.mark, tab.rows);
}

std::optional<std::string> AppendGSheetRows(const GSheetInfo &info, const std::vector<std::string> &columns,
                                            const std::vector<std::vector<std::string>> &rows) {
    if (!info.IsValid())
        return "The sheet's settings are incomplete";
    const std::string path = PathOf(info);
    const std::string text = TextOf(path).value_or("");
    CsvRows all = ReadCsv(WithoutByteOrderMark(text));
    // A new or empty file gets a first row here, which then takes the names.
    all.resize(std::max(all.size(), size_t(1)));
    // The index in the file for each of the given columns. With "Id" and "Name" in the file,
    // "Name" and "Note" give 1 and 2.
    std::vector<size_t> places;
    for (const std::string &column : columns) {
        const auto found = std::ranges::find(all.front(), column);
        // Must be computed before push_back, which makes the iterator invalid. For a missing
        // column it is the old width, which is where the name is then added.
        places.push_back(size_t(found - all.front().begin()));
        if (found == all.front().end())
            all.front().push_back(column);
    }
    for (const std::vector<std::string> &row : rows) {
        // The missing columns have been added by now, so a row as wide as the names has room for
        // each place.
        std::vector<std::string> &added = all.emplace_back(all.front().size());
        // Surplus texts are dropped, and cells without a text stay empty.
        for (size_t i = 0; i < std::min(row.size(), places.size()); ++i)
            added[places[i]] = row[i];
    }
    return Write(path, text.starts_with(ByteOrderMark) ? ByteOrderMark : "", all);
}

void GSheetInfo::Describe(TypeDescription<GSheetInfo> type) {
    using Kelvane::CommonSdk::ObjectEditorProperty;
    type.Field<&GSheetInfo::sheetId>("sheetId", ObjectEditorProperty{.Tooltip = "A folder in content/pexlar/sheets"})
        .Field<&GSheetInfo::tabName>("tabName", ObjectEditorProperty{.Tooltip = "A CSV file there, without \".csv\""});
}
void EnablableGSheetInfo::Describe(TypeDescription<EnablableGSheetInfo> type) {
    type.Base<GSheetInfo>().Fields<&EnablableGSheetInfo::enabled>();
}
// requiredColNames isn't among the described fields.
void GSheetKeyValueInfo::Describe(TypeDescription<GSheetKeyValueInfo> type) {
    type.Base<GSheetInfo>()
        .Fields<&GSheetKeyValueInfo::keyColName, &GSheetKeyValueInfo::valColNames, &GSheetKeyValueInfo::rawColumnStart,
                &GSheetKeyValueInfo::rawColumnEnd, &GSheetKeyValueInfo::cleanupColumnName>();
}
DESCRIBED_TYPE(GSheetInfo, "LevelEditor.GSheetInfo")
DESCRIBED_TYPE(EnablableGSheetInfo, "LevelEditor.EnablableGSheetInfo")
DESCRIBED_TYPE(GSheetKeyValueInfo, "LevelEditor.GSheetKeyValueInfo")

}
