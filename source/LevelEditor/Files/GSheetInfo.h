#pragma once

#include "Foundation/Geometry.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// Spreadsheets that tools read and write. Each is a folder below content/pexlar/sheets/ with a CSV file for each tab.
// The first row of a file names the columns.
namespace LevelEditor::PexlarUtils {

// The text of a cell that means yes.
inline constexpr std::string_view SHEET_VALUE_TRUE = "TRUE";

struct GSheetInfo {
    std::string sheetId;
    std::string tabName;

    virtual ~GSheetInfo() = default;
    virtual bool IsValid() const { return !sheetId.empty() && !tabName.empty(); }

    static void Describe(TypeDescription<GSheetInfo> type);
};

// A sheet that designers can switch off.
struct EnablableGSheetInfo : GSheetInfo, IEnablableItem {
    bool enabled = true;

    bool Enabled() const override { return enabled; }
    std::string ItemId() const override { return sheetId; }
    size_t GetHashCode() const;

    static void Describe(TypeDescription<EnablableGSheetInfo> type);
};

// Names the columns to read from a tab. Each row is known by the text in its key column.
struct GSheetKeyValueInfo : GSheetInfo {
    std::string keyColName;
    std::vector<std::string> valColNames;
    // If one of these columns is missing, nothing is read.
    std::vector<std::string> requiredColNames = {};
    // The first and the last column to read, such as "A" and "K". It is an error if a wanted column is outside this
    // range.
    std::string rawColumnStart;
    std::string rawColumnEnd;
    // Whether white space around the names of columns is removed.
    bool cleanupColumnName = true;

    bool IsValid() const override;
    GSheetKeyValueInfo Clone() const { return *this; }
    // Takes over the values of other, except empty texts, and adds its columns.
    void MergeFrom(const GSheetKeyValueInfo *other);

    static void Describe(TypeDescription<GSheetKeyValueInfo> type);
};

struct GSheetCellUpdateInfo {
    // Column and row, from 1 on.
    Vector2Int cellPos;
    std::string value;
};

// Tells which columns the game needs, and what they mean to the game.
class IGSheetColumnHeaderProvider {
public:
    virtual ~IGSheetColumnHeaderProvider() = default;
    virtual const std::map<std::string, std::string> &physicalColumnNameToLogicalKeyMap() const = 0;
    virtual void SetupColumnHeaderNames(const std::vector<std::string> &additionalColumns,
                                        std::vector<std::string> &valColNames) = 0;
};

void InjectGSheetInfo(const GSheetInfo &source, GSheetKeyValueInfo &target,
                      const std::vector<std::string> &valueColumns = {});

// Called for each row with its key, and with its values by the names of their columns.
using GSheetRowHandler = std::function<void(const std::string &key, const Dictionary &values, int32_t row)>;
// Reads the rows that have a key. Returns what is wrong, or else the number of rows. A missing column gives no value;
// with injectNullIfMissing it gives null. Rows count from 1, which is the row with the names.
std::pair<std::optional<std::string>, int32_t>
ProcessGSheetKeyValueData(const GSheetKeyValueInfo &info, const GSheetRowHandler &handler,
                          std::string_view credentials = {}, bool forceColumnLowerCase = false,
                          bool injectNullIfMissing = false, int32_t startRow = 2);

// Finds texts in columns that the info doesn't ask for. Returns the names of these columns, by the number of the row.
std::map<int32_t, std::vector<std::string>> ColumnsNobodyReads(const GSheetKeyValueInfo &info);

// New texts for a tab's cells, by the key of the row and the name of the column. All rows with the same key get them.
// Columns that the tab doesn't have are passed over.
using GSheetCells = std::map<std::string, std::map<std::string, std::string>>;
// Writes the cells. Returns what is wrong, or nullopt.
std::optional<std::string> UpdateGSheetRows(const GSheetKeyValueInfo &info, const GSheetCells &cellsByKey);
// Writes the cells of one column, by the numbers of their rows. Returns what is wrong, or nullopt.
std::optional<std::string> UpdateGSheetColumn(const GSheetKeyValueInfo &info, const std::string &column,
                                              const std::map<int32_t, std::string> &textsByRow);
// Adds rows at the end, each with a text for each of these columns. Adds the tab and the columns if they are missing.
// Returns what is wrong, or nullopt.
std::optional<std::string> AppendGSheetRows(const GSheetInfo &info, const std::vector<std::string> &columns,
                                            const std::vector<std::vector<std::string>> &rows);

}
