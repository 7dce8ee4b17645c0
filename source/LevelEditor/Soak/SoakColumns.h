#pragma once

#include "LevelEditor/Soak/SoakSession.h"

#include "Engine/UI/Desktop/PexlarDataTable.h"

namespace LevelEditor {

// Values that were calculated for one row, by name. The game's hooks can add more.
using SoakCachedData = std::map<std::string, Value>;

// A column of a report, and how its cells are calculated.
struct DataTableItem {
    enum class ColType : int32_t {
        ScenarioName,
        AIQuality,
        LevelName,
        MappedLevelName,
        GamesPlayed,
        SessionStat,
        SessionPerMoveStat,
        GoalsLeft5Abs,
        GoalsLeft5Pct,
        AvailMatchesPerMove,
        MemoryUsedPerGame,
        LevelValidated,
        GenericString,
        WinRates,
        WinRatesPrediction,
        GamesWonAtPlusNMoves,
        GoalCount,
        MoveNum,
        WinRatePctByMove,
        WinRatePctPerMove,
        GoalsLeftAbs,
        GoalsLeftPct,
        PerBoardStat
    };
    // Makes the text of a cell from one number, or from one for each board.
    using Decorate = std::string (*)(const SoakSession &session, const std::vector<float> &value,
                                     const DataTableItem &column);

    // Columns that aren't active are left out of the summary.
    bool active = true;
    std::string headerStr;
    ColType dataType = ColType::SessionStat;
    // A StatType of games, moves or boards, depending on dataType. For the columns of goals, the goal's index.
    int32_t statType = -1;
    AggregatableStats::AggregateType aggregateType = AggregatableStats::AggregateType::Total;
    // Predicates for the games and the moves that count. Without a predicate, all count.
    AggregatableStats::Predicate<SoakGameStats> predicate;
    AggregatableStats::Predicate<SoakMoveStats> movePredicate;
    Decorate decorate = nullptr;
    // Whether the value is shown as a whole number.
    bool isInteger = false;
    // Whether the value is shown only in the first of the rows about one level or scenario.
    bool isHeaderData = false;
    // For columns of the type GenericString: the name of the shown value in SoakCachedData.
    std::string dataTag = "0";
    std::vector<int32_t> movesRange;
    std::string tooltip;
};

// The columns of all reports. All inspectors share them, and the game adds some of its own.
class SoakColumns {
public:
    using Columns = std::vector<DataTableItem>;
    using SummaryDB = std::map<SoakTesterDefinition::SessionType, Columns>;

    // Keys in SoakCachedData for the lowest and the highest percentage of wins that a level should have. Rates that are
    // outside by more than chance are shown in the colour of errors.
    static constexpr auto lowestWinRate = "lowestWinRate", highestWinRate = "highestWinRate";

    static SummaryDB &summaryDB();
    static const Columns &perMoveTableDesc();
    static const Columns &scenarioTableDesc();

    // Adds a column for each kind of block and modifier, unless they have been added before.
    static void SetupBlockHistogramHeader(const std::vector<std::string> &names);
    // Adds a column for each kind of block and modifier, and the custom columns from the hook
    // soakCustomSummarySetupHeaders. Shows as many columns for powers as a level may have powers.
    static void SetupColumns();

    // Asks the chosen model for the win rate, and waits for its answer. Returns a percentage, or -1 without an answer.
    static Value PredictWinRate(SoakSession &session);

    // Returns null if the cell has nothing to show.
    static Value GetColumnData(const SoakSession &session, const DataTableItem &column,
                               const SoakCachedData &cachedData);
    // Adds a cell to the row. The tag is kept with the cell, but not shown.
    static void AddDataTableColumn(const SoakSession &session, const DataTableItem &column,
                                   Norvex::PexlarDataTableItem &row, const SoakCachedData &cachedData,
                                   int32_t logicalRow, const std::string &tag = {});

    // Returns what is left of a goal, and how much of the whole goal that is: "2.5 (25%)". If there are several boards,
    // lists such a text for each.
    static std::string AppendGoalPct(const SoakSession &session, const std::vector<float> &value,
                                     const DataTableItem &column);
    static std::string AppendTotalGoalPct(const SoakSession &session, const std::vector<float> &value,
                                          const DataTableItem &column);
    // Adds the name of the power: "1.5 (Fox)".
    static std::string AppendPowersName(const SoakSession &session, const std::vector<float> &value,
                                        const DataTableItem &column);
};

}
