#pragma once

#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/Soak/SoakColumns.h"

#include <deque>

namespace LevelEditor {

// Fills a session's three tables: the results by level and scenario, the moves of a level, and the contents of the
// scenarios.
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
    // Adds the waiting rows to the table, and removes the oldest rows beyond definition->maxSummaryLines.
    // SummarizeSession calls this once summaryUpdateStride rows are waiting.
    void FlushSummaryDataTableItems();
    // Queues the current level's row if the online sheet is enabled, and writes the queue at intervals. The last call
    // only writes the rest. Failed writes are repeated, also by the next session. Returns a problem with the sheet, or
    // nullopt.
    std::optional<std::string> ReportToSheet(bool isLast);
    void SummarizePerMove();
    // Fills the table of the scenarios' contents. If the games are shown on the screen, first removes boosters that
    // aren't in liveBoosters from the scenarios.
    void SummarizeScenarios(const std::vector<std::string> &liveBoosters);
    // Called when the scenario begins. Marks each of its modifications and A/B tests in the table: "Valid" if the
    // device gets it, else "Invalid".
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
    // The summary's rows, oldest first. In summaryRows the user may have sorted them.
    std::deque<Row> levelRows;
    // The rows in scenarioRows that belong to the current session.
    std::vector<Row> ownScenarioRows;
    std::vector<Row> queuedDataTableItems;
    // The rows for online sheets. Those of the current test come last.
    std::vector<SheetRows> sheetRows;
    std::chrono::steady_clock::time_point lastSheetWrite;
};

}
