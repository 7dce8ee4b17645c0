/*
 * Defines the columns of the soak test's tables and works out what stands in their cells. Small
 * builders make the column descriptions, which are kept in one shared summary table by session
 * type and in two fixed lists for moves and scenarios. SetupColumns then adapts the shared table
 * to the current configuration. For each cell, AddDataTableColumn asks GetColumnData for a value,
 * which comes from the session's statistics, from the cached data or from a column's decorate
 * function, and wraps it in a field of the matching type.
 */
#include "LevelEditor/Soak/SoakColumns.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"
#include "LevelEditor/Soak/UserSettingsDefinitionSoakTester.h"
#include "LevelEditor/Soak/WinrateRegressorModelRunner.h"

namespace LevelEditor {

using enum DataTableItem::ColType;
using Games = AggregatableStats::Predicate<SoakGameStats>;
using Columns = SoakColumns::Columns;
using SessionType = SoakTesterDefinition::SessionType;
using StatType = SoakGameStats::StatType;
using Aggregate = AggregatableStats::AggregateType;

// --- The columns ---

namespace {

bool IsWon(const SoakGameStats &game) { return game.gameWon(); }
// Games won with bought moves count here too, because the level's own moves were not enough for
// them either.
bool IsNotCleanlyWon(const SoakGameStats &game) { return !game.gameWon() || game.gameWonDB(); }

// For columns whose dataType alone decides the value. The tag matters to GenericString, which uses
// it as the key into the cached data.
DataTableItem Plain(std::string header, DataTableItem::ColType type, std::string tag = "0") {
    return {.headerStr = std::move(header), .dataType = type, .dataTag = std::move(tag)};
}
// Leaves dataType at its default, so these columns rely on that default leading GetColumnData to
// the session aggregate after its switch.
DataTableItem Average(std::string header, StatType stat, Games games = {}) {
    return {.headerStr = std::move(header),
            .statType = int32_t(stat),
            .aggregateType = Aggregate::Average,
            .predicate = std::move(games)};
}
DataTableItem Median(std::string header, StatType stat) {
    return {.headerStr = std::move(header), .statType = int32_t(stat), .aggregateType = Aggregate::Median};
}
// isInteger makes GetColumnData convert the float aggregate to int32_t, so that the cell holds a
// whole number.
DataTableItem Total(std::string header, StatType stat) {
    return {.headerStr = std::move(header), .statType = int32_t(stat), .isInteger = true};
}
// Goals count from 1 in the title but from 0 in statType. "Goals left 1" has statType 0, which
// BoardsStat reads as a SoakBoardStats::StatType and AppendGoalPct as an index into the level's
// goal amounts.
DataTableItem GoalsLeft(int32_t goal) {
    return {.headerStr = Format("Goals left {0} (L)", goal),
            .dataType = PerBoardStat,
            .statType = goal - 1,
            .aggregateType = Aggregate::Average,
            .predicate = &IsNotCleanlyWon,
            .decorate = &SoakColumns::AppendGoalPct};
}
// Needs the usage statistics of the powers to follow one another in StatType: number 3 becomes
// POWER_1_USAGE + 2.
DataTableItem Power(int32_t number) {
    DataTableItem column =
        Average(Format("Powers {0}", number), StatType(int32_t(StatType::POWER_1_USAGE) + number - 1));
    // Stays off until SetupColumns finds that the configuration allows this many powers in a
    // level.
    column.active = false;
    column.decorate = &SoakColumns::AppendPowersName;
    return column;
}
// Describes a range of moves, compared with the moves that the level has.
std::string TellOfMoves(const std::vector<int32_t> &range) {
    // With a single number, front and back are the same and the range is open at one end: {-10}
    // reads "at least 10 moves fewer", {20} "at least 20 moves more".
    const int32_t first = range.front(), last = range.back();
    // Only the upper end is put into the text, so a range across zero has to be symmetric, as {-4,
    // 4} is.
    if (first < 0 && last > 0)
        return Format("Games that took as many moves as the level has, or up to {0} more or fewer", last);
    // Below zero the end with the larger amount comes first, so the amounts are sorted: {-9, -5}
    // reads "5 to 9 moves fewer".
    const int32_t least = std::min(std::abs(first), std::abs(last)), most = std::max(std::abs(first), std::abs(last));
    return Format("Games that took {0} moves {1} than the level has",
                  range.size() > 1 ? Format("{0} to {1}", least, most) : Format("at least {0}", least),
                  first < 0 ? "fewer" : "more");
}
// One number is an open limit whose sign gives the direction, and two are both ends of a closed
// range. CountGamesInRange reads movesRange by the same rule, so change the two together.
DataTableItem WonAt(std::vector<int32_t> range) {
    DataTableItem column = Plain(range.size() > 1 ? Format("(W) [{0}, {1}] mv", range[0], range[1])
                                 : range[0] < 0   ? Format("(W) <= {0} mv", range[0])
                                                  : Format("(W) >= {0} mv", range[0]),
                                 GamesWonAtPlusNMoves);
    // The text has to be made before the next line moves the range away.
    column.tooltip = TellOfMoves(range);
    column.movesRange = std::move(range);
    return column;
}
// statType is a bare number whose enum depends on dataType. Here it comes from SoakMoveStats, for
// PerBoardStat from SoakBoardStats, and for session aggregates from SoakGameStats.
DataTableItem BreaksPerMove() {
    return {.headerStr = "Avg Breaks/move",
            .dataType = SessionPerMoveStat,
            .statType = int32_t(SoakMoveStats::StatType::PIECES_BROKEN),
            .aggregateType = Aggregate::Average};
}
// Header data is the same for all rows of a session, so AddDataTableColumn fills it in only for
// logical row 0 and leaves it blank below.
DataTableItem AsHeader(DataTableItem column) {
    column.isHeaderData = true;
    return column;
}

// The titles are also the keys into Tooltips(), so renaming a column here without its entry there
// loses the tooltip. The third argument of the GenericString columns has to match a key in the
// cached data.
Columns StandardColumns() {
    DataTableItem goalsLeft = Average("Avg goals left (L)", StatType::GOALS_LOSS, &IsNotCleanlyWon);
    goalsLeft.decorate = &SoakColumns::AppendTotalGoalPct;
    return {Plain("Scenario", ScenarioName),
            Plain("AI Quality", AIQuality),
            Plain("Level", LevelName),
            Plain("Mapped Level", MappedLevelName),
            Average("Base Moves", StatType::LEVEL_MOVES_ORIGINAL),
            Average("# Moves", StatType::LEVEL_MOVES),
            Plain("# Games", GamesPlayed),
            Total("Wins", StatType::GAME_WON),
            Total("Losses", StatType::GAME_LOST),
            Plain("Win Rate (%)", WinRates),
            Plain("Pred. win rate", WinRatesPrediction),
            Total("Wins on DB", StatType::GAME_WON_DB),
            Average("Avg Score", StatType::SCORE),
            Average("Avg Score DB", StatType::DB_SCORE),
            Median("Median Score", StatType::SCORE),
            Median("Median Score DB", StatType::DB_SCORE),
            Plain("Avg goals left/5 mv", GoalsLeft5Abs),
            Plain("Avg goals left (%)/5 mv", GoalsLeft5Pct),
            goalsLeft,
            GoalsLeft(1),
            GoalsLeft(2),
            GoalsLeft(3),
            GoalsLeft(4),
            Average("Avg moves (W)", StatType::MOVES_MADE_EXCLUDING_EXTRA, &IsWon),
            Average("Avg extra moves (W)", StatType::DB_EXTRA_MOVES_MADE, &IsWon),
            Average("Avg moves left (W)", StatType::MOVES_LEFT, &IsWon),
            Plain("Avail matches/move", AvailMatchesPerMove),
            Average("Avg Shuffles", StatType::NUM_SHUFFLES),
            BreaksPerMove(),
            Power(1),
            Power(2),
            Power(3),
            Power(4),
            Average("Avg Time/Game", StatType::TIME_TO_PLAY),
            Plain("Use Runtime Clr", GenericString, "Use Runtime Clr"),
            Plain("Star Scores", GenericString, "1"),
            Plain("Star Scores DB", GenericString, "score db")};
}

// For whole numbers, the ranges from {-10} to {20} meet without gap or overlap, so a game lands in
// just one of these columns. Keep it so when changing a limit.
Columns RunUntilWinColumns() {
    // Built as an average to reuse the builder, then switched to the standard deviation of the
    // same games.
    DataTableItem spread = Average("Moves StdDev", StatType::MOVES_MADE, &IsWon);
    spread.aggregateType = Aggregate::StdDev;
    return {Plain("Scenario", ScenarioName),
            Plain("AI Quality", AIQuality),
            Plain("Level", LevelName),
            Plain("Mapped Level", MappedLevelName),
            Plain("# Games", GamesPlayed),
            Average("Base Moves", StatType::LEVEL_MOVES_ORIGINAL),
            Total("Losses", StatType::GAME_LOST),
            WonAt({-10}),
            WonAt({-9, -5}),
            WonAt({-4, 4}),
            WonAt({5, 9}),
            WonAt({10, 14}),
            WonAt({15, 19}),
            WonAt({20}),
            Average("Avg Score", StatType::SCORE),
            Average("Avg Score DB", StatType::DB_SCORE),
            Median("Median Score", StatType::SCORE),
            Median("Median Score DB", StatType::DB_SCORE),
            Plain("Avg goals left/5 mv", GoalsLeft5Abs),
            Plain("Avg goals left (%)/5 mv", GoalsLeft5Pct),
            Average("Avg moves", StatType::MOVES_MADE, &IsWon),
            spread,
            Plain("Avail matches/move", AvailMatchesPerMove),
            Average("Avg Shuffles", StatType::NUM_SHUFFLES),
            BreaksPerMove(),
            Average("Avg Time/Game", StatType::TIME_TO_PLAY)};
}

// The tooltips in the designers' words, by the title of the column.
const std::map<std::string, std::string, std::less<>> &Tooltips() {
    // Built on the first call and shared from then on. A key must equal the title to the last
    // character, including the space at the end of "Goals Left (%; T) ", which the column has as
    // well.
    static const std::map<std::string, std::string, std::less<>> tooltips{
        {"Scenario", "With what help, tuning and configuration the level was played"},
        {"AI Quality", "How well the program plays"},
        {"Level", "The name of its file"},
        {"Mapped Level", "The level that the game plays under this number"},
        {"Base Moves", "As the level was designed"},
        {"# Moves", "With the game's tuning, and those that boosters bring"},
        {"# Games", "So many were played"},
        {"Wins", "Games won with the level's own moves"},
        {"# Won", "Games won with the level's own moves"},
        {"Losses", "Games that were lost"},
        {"Win Rate (%)", "So many games in a hundred were won with the level's own moves; red where the level should "
                         "be easier or harder"},
        {"Pred. win rate", "How often players should win, as the chosen model sees it"},
        {"Wins on DB", "Won only with bought moves"},
        {"Avg Score", "Points of a game, on average"},
        {"Median Score", "Half of the games have more points than this"},
        {"Median Score DB", "The same, with what the bought moves have brought"},
        {"Avg Score DB", "With what the bought moves have brought"},
        {"Avg goals left/5 mv", "What was left to collect five moves before the end, ten moves, and so on"},
        {"Avg goals left (%)/5 mv", "The same, in percent of all that is to collect"},
        {"Avg goals left (L)", "What was missing when the moves had run out"},
        {"Goals left 1 (L)", "What was missing of the first goal in lost games"},
        {"Goals left 2 (L)", "What was missing of the second goal in lost games"},
        {"Goals left 3 (L)", "What was missing of the third goal in lost games"},
        {"Goals left 4 (L)", "What was missing of the fourth goal in lost games"},
        {"Avg moves", "Moves that a win took"},
        {"Avg moves (W)", "Moves that a won game took, without bought ones"},
        {"Avg extra moves (W)", "Bought moves that a won game took"},
        {"Avg moves left (W)", "Moves that were left when the game was won"},
        {"Avail matches/move", "Of so many moves the player could choose"},
        {"Avg Shuffles", "How often no move was left, so that the board was shuffled"},
        {"Avg Breaks/move", "Pieces that a move breaks"},
        {"Powers 1", "How often the pet helped in a game"},
        {"Powers 2", "How often the second pet helped"},
        {"Powers 3", "How often the third pet helped"},
        {"Powers 4", "How often the fourth pet helped"},
        {"Avg Time/Game", "Seconds that the program took for a game"},
        {"Use Runtime Clr", "How many colours fall, if that is decided only when the level starts"},
        {"Star Scores DB", "The same, with what the bought moves have brought"},
        {"Star Scores", "Points for one, two and three stars that would suit the level"},
        {"Moves StdDev", "How far the games lie apart"},
        {"DLT MV Count", "Moves that the live configuration gives the level"},
        {"DLT MV Adj", "Moves that the live configuration adds or takes away"},
        {"EHD MV Adj", "Moves that the help for players in difficulty adds"},
        {"Validated", "What the checks say"},
        {"Move Num", "Counted from the start of the level"},
        {"Win Rate by Move", "So many games in a hundred were won with this move or before"},
        {"Win %", "So many games in a hundred were won with this move"},
        {"Goal Count", "Things to collect in the whole level"},
        {"G1 Left", "What was left of the first goal after this move"},
        {"G2 Left", "What was left of the second goal after this move"},
        {"G3 Left", "What was left of the third goal after this move"},
        {"G4 Left", "What was left of the fourth goal after this move"},
        {"Goals Left (T)", "What was left of all goals after this move"},
        {"Goals Left (%; T) ", "The same, in percent of all that is to collect"},
        {"Item Type", "What kind of help or setting it is"},
        {"Item Name", "Which one, and whether it is in force"}};
    return tooltips;
}

Columns WithTooltips(Columns columns) {
    // A column without an entry keeps the tooltip it came with. The texts that WonAt writes rely
    // on this, as their titles are not in the map.
    for (DataTableItem &column : columns) {
        const auto found = Tooltips().find(column.headerStr);
        if (found != Tooltips().end())
            column.tooltip = found->second;
    }
    return columns;
}

// The starting columns for each session type. BlockUsageHistogram is absent, because its columns
// depend on the configured blocks; SetupBlockHistogramHeader adds it later.
struct SummaryColumns {
    SoakColumns::SummaryDB byType{
        {SessionType::Standard, WithTooltips(StandardColumns())},
        {SessionType::RunUntilWin, WithTooltips(RunUntilWinColumns())},
        {SessionType::TestLoadOnly,
         WithTooltips({Plain("Scenario", ScenarioName), Plain("Level", LevelName),
                       Plain("Mapped Level", MappedLevelName), Average("Base Moves", StatType::LEVEL_MOVES_ORIGINAL),
                       Average("# Moves", StatType::LEVEL_MOVES),
                       Average("DLT MV Count", StatType::TUNING_LVLDELTA_MOVE_COUNT),
                       Average("DLT MV Adj", StatType::TUNING_LVLDELTA_MOVE_ADJ),
                       Average("EHD MV Adj", StatType::TUNING_EHD_MOVE_MODIFIER), Plain("Validated", LevelValidated)})},
        {SessionType::ValidateOnly,
         WithTooltips({Plain("Scenario", ScenarioName), Plain("Level", LevelName),
                       Plain("Mapped Level", MappedLevelName), Plain("Validated", LevelValidated)})},
        {SessionType::RunUntilWinLite,
         WithTooltips({Plain("Scenario", ScenarioName), Plain("AI Quality", AIQuality), Plain("Level", LevelName),
                       Plain("Mapped Level", MappedLevelName), Plain("# Games", GamesPlayed),
                       Average("Base Moves", StatType::LEVEL_MOVES_ORIGINAL),
                       Plain("Win Rate by Move", WinRatePctByMove)})}};
};
// With constinit the compiler rejects a holder that would need code at start-up, so other static
// initialisers can't reach it too early.
constinit ProcessWide<SummaryColumns> summary;

}

// Hands out the table itself, not a copy: SetupColumns and the configuration's hook change it in
// place, and later readers see the result.
SoakColumns::SummaryDB &SoakColumns::summaryDB() { return summary.Get().byType; }

// One row stands for one move. The columns marked as header repeat what holds for the whole
// session, and G1 to G4 read the cached keys "0" to "3".
const Columns &SoakColumns::perMoveTableDesc() {
    static const Columns columns = WithTooltips(
        {AsHeader(Plain("Scenario", ScenarioName)), AsHeader(Plain("Level", LevelName)),
         AsHeader(Plain("Mapped Level", MappedLevelName)), AsHeader(Plain("# Games", GamesPlayed)),
         AsHeader(Total("# Won", StatType::GAME_WON)), AsHeader(Plain("Goal Count", GoalCount)),
         Plain("Move Num", MoveNum), Plain("Win Rate by Move", WinRatePctByMove), Plain("Win %", WinRatePctPerMove),
         Plain("G1 Left", GenericString, "0"), Plain("G2 Left", GenericString, "1"),
         Plain("G3 Left", GenericString, "2"), Plain("G4 Left", GenericString, "3"),
         Plain("Goals Left (T)", GoalsLeftAbs), Plain("Goals Left (%; T) ", GoalsLeftPct)});
    return columns;
}

// The keys "0" and "1" mean the item's type and name here, but goals in the table of moves, so
// cached data has to be filled for the table it is used with.
const Columns &SoakColumns::scenarioTableDesc() {
    static const Columns columns =
        WithTooltips({AsHeader(Plain("Scenario", ScenarioName)), Plain("Item Type", GenericString, "0"),
                      Plain("Item Name", GenericString, "1")});
    return columns;
}

void SoakColumns::SetupBlockHistogramHeader(const std::vector<std::string> &names) {
    // The entry doesn't exist at first; operator[] creates it empty, and that emptiness shows that
    // the header is still to be built.
    Columns &columns = summaryDB()[SessionType::BlockUsageHistogram];
    // Only the first call has an effect. Later ones keep the columns, even if they bring other
    // names.
    if (!columns.empty())
        return;
    columns = WithTooltips({Plain("Level", LevelName)});
    // Each name is both the title and the key of the cached count. The tooltip is set by hand,
    // since these names come from the configuration and Tooltips() can't know them.
    for (const std::string &name : names)
        columns.emplace_back(Plain(name, GenericString, name)).tooltip =
            "So many of these stand on the board; with a star where a goal asks for them";
}

// Adapts the shared summary table to the current configuration: the histogram's header, then the
// hook's own columns, then the powers. Without a soak test configuration the table stays as it is.
void SoakColumns::SetupColumns() {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (!config)
        return;
    if (const auto *const boards = PexlarConfig::Instance()->GetConfig<PexlarConfigBoardInspector>()) {
        std::vector<std::string> names;
        // Generic, because it is used for the lists of both blocks and modifiers. Entries without
        // a definition have no id to show and are skipped.
        const auto add = [&](const auto &elements) {
            for (const auto &element : elements) {
                if (element.definition)
                    names.emplace_back(element.definition->Id().Text());
            }
        };
        add(boards->blockDefinitions);
        add(boards->modifierDefinitions);
        SetupBlockHistogramHeader(names);
    }
    // The hook gets a pointer to the live table and may change it. It runs before the loop below,
    // so power columns that it adds to the standard table are switched on as well.
    if (config->rpcDefs.soakCustomSummarySetupHeaders.IsValid())
        config->rpcDefs.soakCustomSummarySetupHeaders.ExecuteStatic({Value::Box(&summaryDB())});
    // The lower limit wins: the configuration may allow more powers than the statistics have slots
    // for.
    const int32_t powers =
        std::min(config->soakTesterSetup.powersBoosterSetup.maxPowersInLevel, SoakGameStats::MAX_NUM_POWERS);
    for (DataTableItem &column : summaryDB()[SessionType::Standard]) {
        // Undoes the sum made in Power(). With two powers allowed, "Powers 1" and "Powers 2" give
        // 0 and 1 and are switched on, while "Powers 3" gives 2 and stays off.
        const int32_t power = column.statType - int32_t(StatType::POWER_1_USAGE);
        if (power >= 0 && power < powers)
            column.active = true;
    }
}

// --- The cells ---

namespace {

// Returns one value for each board of the level, aggregated over the games that the column's
// predicate accepts.
std::vector<float> BoardsStat(const SoakSession &session, const DataTableItem &column) {
    std::vector<SoakGameStats> games;
    size_t boardCount = 0;
    for (const SoakGameStats &game : session.gameStatsList) {
        // Counted over all games, before the predicate is asked. If only a won game got to the
        // second board, a column of lost games still gets two values.
        boardCount = std::max(boardCount, game.perBoardStats.size());
        if (!column.predicate || column.predicate(game))
            games.push_back(game);
    }
    std::vector<float> boards =
        SoakGameStats::GetAggregatePerBoardStat(games, SoakBoardStats::StatType(column.statType), column.aggregateType);
    // Boards that none of the counted games has reached get 0.
    boards.resize(boardCount);
    return boards;
}

// Counts the games whose number of moves differs from the level's own by an amount within the
// range. With 25 moves in the level, a game of 32 differs by 7 and belongs to {5, 9}. An empty
// range matches nothing.
int32_t CountGamesInRange(const SoakSession &session, const std::vector<int32_t> &range) {
    if (range.empty())
        return 0;
    const float base = session.GetSessionStat(StatType::LEVEL_MOVES_ORIGINAL, Aggregate::Average);
    return static_cast<int32_t>(std::ranges::count_if(session.gameStatsList, [&](const SoakGameStats &game) {
        const float moves = game.GetStat(StatType::MOVES_MADE) - base;
        // Both ends belong to the range.
        if (range.size() > 1)
            return moves >= static_cast<float>(range[0]) && moves <= static_cast<float>(range[1]);
        // A single negative number is an upper limit, any other a lower one: {-10} takes -10 and
        // below, {20} takes 20 and above.
        return range[0] < 0 ? moves <= static_cast<float>(range[0]) : moves >= static_cast<float>(range[0]);
    }));
}

// Scales by 100, rounds to a whole number and scales back: 45.678 becomes 4567.8, then 4568, then
// 45.68.
float InTwoDecimals(double value) { return static_cast<float>(std::nearbyint(value * 100) / 100); }

// A missing key gives an empty text, so the cell is blank rather than an error.
Value Cached(const SoakCachedData &cachedData, const std::string &key) {
    const auto found = cachedData.find(key);
    return found == cachedData.end() ? Value("") : found->second;
}
// What can't be converted to a number counts as 0.
float CachedNumber(const SoakCachedData &cachedData, const std::string &key) {
    return TryConvert<float>(Cached(cachedData, key)).value_or(0);
}

}

// Returns the predicted win rate in percent, or -1 when there is none. It runs a configured hook
// and then a request to the model, so GetColumnData doesn't call it but reads the result kept in
// the session.
Value SoakColumns::PredictWinRate(SoakSession &session) {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    // These checks come first, so that with too few games or no chosen model neither the hook nor
    // the request is run.
    if (!config || session.gamesPlayed() < config->soakTesterSetup.winRatePredictionModel.minGamesForPrediction ||
        !UserSettingsDefinitionSoakTester::Instance().HasModel())
        return -1;
    const PexlarError inputs = config->rpcDefs.getWinRatePredictionModelInputs.ExecuteStatic({Value::Box(&session)});
    // Each step runs only if the one before gave a result. A failing hook, data of another type or
    // inputs that can't be parsed all lead to -1 without a request.
    const auto texts = inputs.NoError() ? TryConvert<std::vector<std::string>>(inputs.data) : std::nullopt;
    const auto request = texts ? WinrateRegressorModelRunner::ParseInputs(*texts) : std::nullopt;
    const float rate = request ? WinrateRegressorModelRunner::RunHttpModelRequest(*config, *request) : -1;
    // Comparing floats for equality works here, because -1 is a marker passed on unchanged and not
    // a calculated number. A rate of 0.4567 becomes 45.67.
    return rate == -1 ? Value(-1) : Value(InTwoDecimals(rate * 100.0));
}

// Finds the raw value for one cell. The cases return directly, except SessionStat, which leaves
// the switch for the general aggregate at the end.
Value SoakColumns::GetColumnData(const SoakSession &session, const DataTableItem &column,
                                 const SoakCachedData &cachedData) {
    const auto fileName = [](const std::string &path) { return std::filesystem::path(path).stem().string(); };
    const SoakTesterLevelLoadInfo &level = session.curLevelInfo;
    // Null for a session without games; the cases that use it then give an empty value.
    const SoakGameStats *const first = session.gameStatsList.empty() ? nullptr : &session.gameStatsList.front();
    switch (column.dataType) {
    case ScenarioName:
        return Cached(cachedData, "scenarioName");
    case AIQuality:
        return first ? Convert<std::string>(Value(first->aiQuality)) : "";
    case LevelName:
        // A mapped level is shown by its number here and by its file in the "Mapped Level" column.
        // Without a mapping, the file's name stands here and the other column is blank.
        return level.MappedFullPath.empty() ? fileName(level.FullPath) : ToText(level.Number);
    case MappedLevelName:
        return fileName(level.MappedFullPath);
    case GamesPlayed:
        return session.gamesPlayed();
    case SessionPerMoveStat:
        return SoakGameStats::GetAggregatePerMoveStat(session.gameStatsList, SoakMoveStats::StatType(column.statType),
                                                      column.aggregateType, column.movePredicate);
    case GoalsLeft5Abs:
        return Cached(cachedData, "goalsLeft5Abs");
    case GoalsLeft5Pct:
        return Cached(cachedData, "goalsLeft5Pct");
    case AvailMatchesPerMove:
        return CachedNumber(cachedData, "totalAvailableMatches") / CachedNumber(cachedData, "totalMoves");
    case MemoryUsedPerGame:
        return session.GetSessionStat(StatType::MEM_USED, Aggregate::Average) /
               CachedNumber(cachedData, "numValidGames");
    case LevelValidated:
        // The level couldn't be played. The cell shows the first line of the error, and the console all of it.
        if (first && !first->errorString.empty())
            return first->errorString.substr(0, first->errorString.find('\n'));
        return first && first->validateResults ? Value(PexlarUtils::GetValidationResultStr(*first->validateResults))
                                               : Value();
    case GenericString:
        return Cached(cachedData, column.dataTag);
    case WinRates:
        // The factor 100.0 comes before the division, so this isn't a division of whole numbers: 7
        // wins in 12 games give 58.33, not 0.
        return InTwoDecimals(session.numGamesWon() * 100.0 / session.gamesPlayed());
    case WinRatesPrediction:
        return session.predictedWinRate.value_or(-1);
    case GamesWonAtPlusNMoves:
        return CountGamesInRange(session, column.movesRange);
    case GoalCount:
        return Cached(cachedData, "goalCount");
    case MoveNum:
        return Cached(cachedData, "moveNum");
    case WinRatePctByMove:
        return Cached(cachedData, "winRateByMove");
    case WinRatePctPerMove:
        return Cached(cachedData, "winRatePerMove");
    case GoalsLeftAbs:
        return Cached(cachedData, "goalsLeftAbs");
    case GoalsLeftPct:
        return Cached(cachedData, "goalsLeftPct");
    case PerBoardStat:
        // There is one number for each board, and only the decorate function can turn them into a
        // single text. Without one, the cell is blank.
        return column.decorate ? column.decorate(session, BoardsStat(session, column), column) : "";
    case SessionStat:
        break;
    }
    const float value = session.GetSessionStat(StatType(column.statType), column.aggregateType, column.predicate);
    // The single aggregate is passed as a list of one, because decorate has the same signature for
    // columns with a value for each board. AppendTotalGoalPct and AppendPowersName therefore read
    // value[0].
    if (column.decorate)
        return column.decorate(session, {value}, column);
    return column.isInteger ? Value(static_cast<int32_t>(value)) : Value(value);
}

// Whether the win rate lies outside the wanted range by more than chance can explain.
static bool IsUnwantedWinRate(const SoakSession &session, const SoakCachedData &cachedData) {
    // Without a wanted range there is nothing to compare with, and without games the divisions
    // below would be by zero.
    if (!cachedData.contains(SoakColumns::lowestWinRate) || session.gamesPlayed() == 0)
        return false;
    const auto games = static_cast<float>(session.gamesPlayed());
    // The margin shrinks as games are added: 10 points for 100 games, 5 for 400. That is two
    // standard errors of a rate near 50%. If at least 40% is wanted, a rate of 32% passes after
    // 100 games (32 + 10 = 42) but is marked after 400 (32 + 5 = 37).
    const float rate = static_cast<float>(session.numGamesWon()) * 100 / games, chance = 100 / std::sqrt(games);
    return rate + chance < CachedNumber(cachedData, SoakColumns::lowestWinRate) ||
           rate - chance > CachedNumber(cachedData, SoakColumns::highestWinRate);
}

void SoakColumns::AddDataTableColumn(const SoakSession &session, const DataTableItem &column,
                                     Norvex::PexlarDataTableItem &row, const SoakCachedData &cachedData,
                                     int32_t logicalRow, const std::string &tag) {
    const bool isLeftOut = logicalRow != 0 && column.isHeaderData;
    // A cell that is left out still gets a field with an empty text, so the fields after it stay
    // under their own columns.
    const Value value = isLeftOut ? Value("") : GetColumnData(session, column, cachedData);
    std::shared_ptr<Norvex::AbstractGenericDataField> field;
    // The field takes the type of the value, so numbers reach the table as numbers and not as
    // text.
    if (value.Is<int32_t>())
        field = std::make_shared<Norvex::GenericDataField<int32_t>>(value.Get<int32_t>());
    else if (value.Is<float>())
        field = std::make_shared<Norvex::GenericDataField<float>>(value.Get<float>());
    else if (value.Is<bool>())
        field = std::make_shared<Norvex::GenericDataField<bool>>(value.Get<bool>());
    else if (value.IsText())
        field = std::make_shared<Norvex::GenericDataField<std::string>>(std::string(value.AsText()));
    if (!field)
        return;
    // A cell left blank gets no tag either, so the tag goes only with cells that show their value.
    if (!isLeftOut && !tag.empty())
        field->DataTag = tag;
    if (column.dataType == WinRates && IsUnwantedWinRate(session, cachedData))
        field->Options.MainColor = Norvex::DesktopStyle::Current().colors.error;
    // Comes last, because the move empties the local pointer, and the tag and colour are set
    // through it.
    row.fields.push_back(std::move(field));
}

// --- Numbers with a percentage or a name ---

static std::string WithPercent(float value, int32_t whole) {
    // A value of 3 out of 40 gives "3 (7.5%)". If the whole is 0, the percentage is 0 instead of a
    // division by zero.
    return Format("{0:0.#} ({1:0.#}%)", value, whole >= 1 ? value / static_cast<float>(whole) * 100 : 0);
}

std::string SoakColumns::AppendTotalGoalPct(const SoakSession &session, const std::vector<float> &value,
                                            const DataTableItem &) {
    // Without a game the amount to collect is unknown, so the number stands alone.
    if (session.gameStatsList.empty())
        return ToText(value[0]);
    // The first game supplies the amounts for the whole session, and the sum over them is what the
    // percentage refers to.
    return WithPercent(value[0], AggregatableStats::Sum(session.gameStatsList.front().levelGoalCountMultiple));
}

std::string SoakColumns::AppendGoalPct(const SoakSession &session, const std::vector<float> &value,
                                       const DataTableItem &column) {
    const SoakGameStats::GoalAmounts *const counts =
        session.gameStatsList.empty() ? nullptr : &session.gameStatsList.front().levelGoalCountMultiple;
    // A level with two goals has no entry for the columns of the third and fourth, which then show
    // "N/A".
    if (!counts || column.statType >= std::ssize(*counts))
        return "N/A";
    // The outer list goes by goal and the inner one by board, so this is what one goal asks for on
    // each board.
    const std::vector<int32_t> &wholes = (*counts)[size_t(column.statType)];
    std::vector<std::string> boards;
    // The two lists can differ in length: the values go by the boards that games have reached, the
    // amounts by what the level asks for. Only boards found in both are shown.
    for (size_t board = 0; board < std::min(wholes.size(), value.size()); ++board)
        boards.push_back(WithPercent(value[board], wholes[board]));
    if (boards.empty())
        return "N/A";
    const std::string text = Join(", ", boards);
    // Brackets appear only for several boards, as in "[2 (10%), 0 (0%)]".
    return boards.size() > 1 ? "[" + text + "]" : text;
}

std::string SoakColumns::AppendPowersName(const SoakSession &session, const std::vector<float> &value,
                                          const DataTableItem &column) {
    // A power that wasn't used is shown as a bare number, without a search for its name.
    if (value[0] > 0 && !session.gameStatsList.empty()) {
        for (const auto &[name, slot] : session.gameStatsList.front().powersRegistry) {
            // Slots count from 0, so slot 1 belongs to the column "Powers 2". The names come from
            // the first game and stand for the whole session.
            if (slot + int32_t(StatType::POWER_1_USAGE) == column.statType)
                return Format("{0:0.#} ({1})", value[0], name);
        }
    }
    // Also reached when no slot matches the column, so the number is shown even if its power has
    // no known name.
    return ToText(value[0]);
}

}
