#pragma once

#include "Foundation/Geometry.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// Spreadsheets that tools read. One is a folder below content/pexlar/sheets/ with a CSV file for each tab, whose first
// row names the columns.
namespace LevelEditor::PexlarUtils {

// What a cell has where it means yes.
inline constexpr std::string_view SHEET_VALUE_TRUE = "TRUE";

struct GSheetInfo {
    std::string sheetId;
    std::string tabName;

    virtual ~GSheetInfo() = default;
    virtual bool IsValid() const { return !sheetId.empty() && !tabName.empty(); }

    static void Describe(TypeDescription<GSheetInfo> type);
};

// One that designers can switch off.
struct EnablableGSheetInfo : GSheetInfo, IEnablableItem {
    bool enabled = true;

    bool Enabled() const override { return enabled; }
    std::string ItemId() const override { return sheetId; }
    size_t GetHashCode() const;

    static void Describe(TypeDescription<EnablableGSheetInfo> type);
};

// Asks for some columns of a tab, for each row under the text of its key column.
struct GSheetKeyValueInfo : GSheetInfo {
    std::string keyColName;
    std::vector<std::string> valColNames;
    // Without one of these nothing is read.
    std::vector<std::string> requiredColNames = {};
    // "A" and "K": the columns that count. A wanted one that stands beyond them is a mistake.
    std::string rawColumnStart;
    std::string rawColumnEnd;
    // White space around the names of columns doesn't belong to them.
    bool cleanupColumnName = true;

    bool IsValid() const override;
    GSheetKeyValueInfo Clone() const { return *this; }
    // What the other one says goes before; its columns are added.
    void MergeFrom(const GSheetKeyValueInfo *other);

    static void Describe(TypeDescription<GSheetKeyValueInfo> type);
};

struct GSheetCellUpdateInfo {
    // Column and row, from 1 on.
    Vector2Int cellPos;
    std::string value;
};

// The game says which columns it needs, and what they mean to it.
class IGSheetColumnHeaderProvider {
public:
    virtual ~IGSheetColumnHeaderProvider() = default;
    virtual const std::map<std::string, std::string> &physicalColumnNameToLogicalKeyMap() const = 0;
    virtual void SetupColumnHeaderNames(const std::vector<std::string> &additionalColumns,
                                        std::vector<std::string> &valColNames) = 0;
};

void InjectGSheetInfo(const GSheetInfo &source, GSheetKeyValueInfo &target,
                      const std::vector<std::string> &valueColumns = {});

// A row's key, and its values under the names of their columns.
using GSheetRowHandler = std::function<void(const std::string &key, const Dictionary &values, int32_t row)>;
// What is wrong, or else how many rows there were. Rows without a key are left out. Missing columns give no value, or
// null. Rows count from 1, which is that of the names.
std::pair<std::optional<std::string>, int32_t>
ProcessGSheetKeyValueData(const GSheetKeyValueInfo &info, const GSheetRowHandler &handler,
                          std::string_view credentials = {}, bool forceColumnLowerCase = false,
                          bool injectNullIfMissing = false, int32_t startRow = 2);

// The names of columns that nobody asks for, though the row has something there, by the numbers of the rows.
std::map<int32_t, std::vector<std::string>> ColumnsNobodyReads(const GSheetKeyValueInfo &info);

// New cells for all rows with a key, by the names of their columns. Columns that the tab doesn't have are passed over.
using GSheetCells = std::map<std::string, std::map<std::string, std::string>>;
// What is wrong, or none.
std::optional<std::string> UpdateGSheetRows(const GSheetKeyValueInfo &info, const GSheetCells &cellsByKey);
// The same for one column, by the numbers of the rows.
std::optional<std::string> UpdateGSheetColumn(const GSheetKeyValueInfo &info, const std::string &column,
                                              const std::map<int32_t, std::string> &textsByRow);
// Below all others. Each has a text for each of these columns; those that the tab lacks are added, and so is the tab.
std::optional<std::string> AppendGSheetRows(const GSheetInfo &info, const std::vector<std::string> &columns,
                                            const std::vector<std::vector<std::string>> &rows);

}
