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

    // The rows of the three tables.
    std::shared_ptr<Rows> summaryRows = std::make_shared<Rows>();
    std::shared_ptr<Rows> perMoveRows = std::make_shared<Rows>();
    std::shared_ptr<Rows> scenarioRows = std::make_shared<Rows>();
    const SoakTesterDefinition *definition = nullptr;

    void ClearSummary();
    // Updates the row of the current level, or begins a new one.
    void SummarizeSession(bool forceNewRow);
    // Adds the waiting rows to the table. Rows wait until there are as many as the definition says. If the table has
    // more than the definition allows, the oldest rows are removed.
    void FlushSummaryDataTableItems();
    // If the definition names an online sheet, adds the row of the current level to it. Rows are written together at
    // intervals, and the last call writes the rest. Failed writes are repeated, also by the next session. Returns a
    // problem with the sheet, or nullopt.
    std::optional<std::string> ReportToSheet(bool isLast);
    void SummarizePerMove();
    // Fills the table of the scenarios' contents. Also removes boosters that games on the screen can't use from the
    // scenarios.
    void SummarizeScenarios(const std::vector<std::string> &liveBoosters);
    // Called when the scenario begins. Shows which of its modifications and tests the device really gets.
    void UpdateScenarioSummary(const SessionScenario &scenario, const std::vector<std::string> &labels,
                               const SessionScenario::AllowedItems &allowed);

private:
    // Rows that a sheet doesn't have yet, with the settings of the test that they belong to.
    struct SheetRows {
        PexlarUtils::GSheetInfo sheet;
        std::vector<std::string> columns;
        std::vector<std::vector<std::string>> rows;
        int32_t maxRetryAttempts = 0;
        int32_t failedWrites = 0;
    };

    void AddSheetRow(const Norvex::PexlarDataTableItem &row);
    SoakCachedData CacheSummary();
    // Returns null if there are no columns for this type of session.
    Row CreateSummaryRow();
    void CacheBlocksUsed(SoakCachedData &cachedData) const;
    // The percentage of games that were won up to each move, as a JSON list.
    std::string WinRatesByMove() const;
    std::string ScenarioNameOr(std::string_view fallback) const;

    SoakSession &session;
    // The rows in the order in which their levels were begun, as the user may sort the table.
    std::deque<Row> levelRows;
    // The rows of the current session.
    std::vector<Row> ownScenarioRows;
    std::vector<Row> queuedDataTableItems;
    // The rows for online sheets. Those of the current test come last.
    std::vector<SheetRows> sheetRows;
    std::chrono::steady_clock::time_point lastSheetWrite;
};

}
