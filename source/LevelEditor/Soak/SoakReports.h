#pragma once

#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/Soak/SoakColumns.h"

#include <deque>

namespace LevelEditor {

// Fills the tables of a session: a row for each level and scenario, one for each move of a level, and what the
// scenarios consist of.
class SoakReports {
public:
    using Row = Norvex::PexlarDataTableRow;
    using Rows = Norvex::ObservableList<Row>;

    SoakReports(SoakSession &session) : session(session) {}

    // Where the rows go.
    std::shared_ptr<Rows> summaryRows = std::make_shared<Rows>();
    std::shared_ptr<Rows> perMoveRows = std::make_shared<Rows>();
    std::shared_ptr<Rows> scenarioRows = std::make_shared<Rows>();
    const SoakTesterDefinition *definition = nullptr;

    void ClearSummary();
    // Writes the row of the current level anew, or begins another one.
    void SummarizeSession(bool forceNewRow);
    // Rows wait until there are as many as the definition says. Where it allows no more, the oldest ones make room.
    void FlushSummaryDataTableItems();
    // The row of the current level also goes into the sheet that the definition names, sooner or later; the last call
    // writes whatever still waits. What can't be written is tried again, also by the next session. What is wrong with
    // the sheet, or none.
    std::optional<std::string> ReportToSheet(bool isLast);
    void SummarizePerMove();
    // Also takes what live games can't use out of the session's scenarios.
    void SummarizeScenarios(const std::vector<std::string> &liveBoosters);
    // The scenario begins: says which of its modifications and tests the device really gets.
    void UpdateScenarioSummary(const SessionScenario &scenario, const std::vector<std::string> &labels,
                               const SessionScenario::AllowedItems &allowed);

private:
    // Rows that a sheet doesn't have yet, as the test has them that they are of.
    struct SheetRows {
        PexlarUtils::GSheetInfo sheet;
        std::vector<std::string> columns;
        std::vector<std::vector<std::string>> rows;
        int32_t maxRetryAttempts = 0;
        int32_t failedWrites = 0;
    };

    void AddSheetRow(const Norvex::PexlarDataTableItem &row);
    SoakCachedData CacheSummary();
    // None for a session of a kind that has no columns.
    Row CreateSummaryRow();
    void CacheBlocksUsed(SoakCachedData &cachedData) const;
    // The share of games that were won by each move, as a JSON list.
    std::string WinRatesByMove() const;
    std::string ScenarioNameOr(std::string_view fallback) const;

    SoakSession &session;
    // In the order in which they were begun, for the user may sort the tables.
    std::deque<Row> levelRows;
    // Only this session's.
    std::vector<Row> ownScenarioRows;
    std::vector<Row> queuedDataTableItems;
    // Those of the current test come last.
    std::vector<SheetRows> sheetRows;
    std::chrono::steady_clock::time_point lastSheetWrite;
};

}
