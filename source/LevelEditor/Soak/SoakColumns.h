#pragma once

#include "LevelEditor/Soak/SoakSession.h"

#include "Engine/UI/Desktop/PexlarDataTable.h"

namespace LevelEditor {

// What was worked out for one row, by name. The game's hooks add more.
using SoakCachedData = std::map<std::string, Value>;

// A column of a report: how its cells come about.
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
    // Makes a cell's text of a number, or of one for each board.
    using Decorate = std::string (*)(const SoakSession &session, const std::vector<float> &value,
                                     const DataTableItem &column);

    // Others are left out of the summary.
    bool active = true;
    std::string headerStr;
    ColType dataType = ColType::SessionStat;
    // Of the games, their moves or their boards.
    int32_t statType = -1;
    AggregatableStats::AggregateType aggregateType = AggregatableStats::AggregateType::Total;
    // Which games count, also with their boards, and which of their moves; all without one.
    AggregatableStats::Predicate<SoakGameStats> predicate;
    AggregatableStats::Predicate<SoakMoveStats> movePredicate;
    Decorate decorate = nullptr;
    // A whole number.
    bool isInteger = false;
    // It stands only in the first of several rows.
    bool isHeaderData = false;
    // The name of a value, or a range of moves.
    std::string dataTag = "0";
    std::vector<int32_t> movesRange;
    // What the column says, in plain words.
    std::string tooltip;
};

// The columns of all reports. They are the same for every inspector, and games add some of their own.
class SoakColumns {
public:
    using Columns = std::vector<DataTableItem>;
    using SummaryDB = std::map<SoakTesterDefinition::SessionType, Columns>;

    // Where the game says what a level's win rate should be, for its colour.
    static constexpr auto lowestWinRate = "lowestWinRate", highestWinRate = "highestWinRate";

    static SummaryDB &summaryDB();
    static const Columns &perMoveTableDesc();
    static const Columns &scenarioTableDesc();

    // One for each kind of block and modifier. Once they are there they stay.
    static void SetupBlockHistogramHeader(const std::vector<std::string> &names);
    // Lets the game add its own, and shows as many powers as a level may have.
    static void SetupColumns();

    // Asks the chosen model, and waits for its answer: in percent, or -1 without one.
    static Value PredictWinRate(SoakSession &session);

    // None where there is nothing to say.
    static Value GetColumnData(const SoakSession &session, const DataTableItem &column,
                               const SoakCachedData &cachedData);
    // Adds the cell. The tag is what lies behind it.
    static void AddDataTableColumn(const SoakSession &session, const DataTableItem &column,
                                   Norvex::PexlarDataTableItem &row, const SoakCachedData &cachedData,
                                   int32_t logicalRow, const std::string &tag = {});

    // "2.5 (25%)", of what there was to do on each board, or altogether.
    static std::string AppendGoalPct(const SoakSession &session, const std::vector<float> &value,
                                     const DataTableItem &column);
    static std::string AppendTotalGoalPct(const SoakSession &session, const std::vector<float> &value,
                                          const DataTableItem &column);
    // "1.5 (Fox)"
    static std::string AppendPowersName(const SoakSession &session, const std::vector<float> &value,
                                        const DataTableItem &column);
};

}
