/*
 * Checks the tables and texts that are made from the games of a session, with results written by
 * hand instead of played. Begin sets the level, Add appends a finished game, and SummarizeSession
 * followed by FlushSummaryDataTableItems brings the games into the rows that Field and Cell read.
 * The definition decides which reports are made and which columns a row has, so the fixture hands
 * it to the reports before anything is summarised. Some tests pass the same session directly to
 * the functions that format columns, work out star scores or describe a level.
 */
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/FrozenLevels.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers_SoakTester.h"
#include "LevelEditor/Soak/SoakReports.h"
#include "LevelEditor/Soak/WinrateRegressorModelRunner.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace LevelEditor {
namespace {

using StatType = SoakGameStats::StatType;

struct ReportTest : FrozenLevels, StageTest {
    ReportTest() {
        reports.definition = definition.get();
        definition->createReportTypes = {SoakTesterDefinition::ReportTypeFlags::Summary};
    }

    void Begin(const std::string &level) {
        const SoakTesterLevelLoadInfo info{.FullPath = "content/levels/" + level + ".json", .Name = level};
        session.SetNewLevel(ContentLoader::Current().Load<MatchGame::AbstractLevelDefinition>("levels/" + level), info,
                            true, SoakTesterDefinition::PlayMode::Blind);
    }
    // The score goes into both SCORE and DB_SCORE, so a column shows the same number whichever of
    // them it reads. Only one of GAME_WON and GAME_LOST is set; the other keeps its initial value.
    void Add(float score, bool isWon) {
        SoakGameStats game;
        game.SetStat(StatType::SCORE, score);
        game.SetStat(StatType::DB_SCORE, score);
        game.SetStat(isWon ? StatType::GAME_WON : StatType::GAME_LOST, 1);
        game.SetStat(StatType::MOVES_MADE, 10);
        session.AddGamePlayed(std::move(game));
    }
    // Finds a cell by the header of its column. A row has fields only for active columns, so the
    // position counts just those: if the first and third of three columns are active, the third is
    // found in cell 1. A header that is unknown or belongs to an inactive column throws, so a
    // misspelt name can't pass for an empty cell.
    const Norvex::AbstractGenericDataField &Field(size_t row, std::string_view header) const {
        const SoakColumns::Columns &columns = SoakColumns::summaryDB()[definition->sessionType];
        size_t cell = 0;
        for (const DataTableItem &column : columns) {
            if (column.active && column.headerStr == header)
                return *(*reports.summaryRows)[row]->fields.at(cell);
            cell += column.active;
        }
        throw MissingKeyError("No column " + std::string(header));
    }
    std::string Cell(size_t row, std::string_view header) const { return Field(row, header).ToString(); }

    Owned<SoakTesterDefinition> definition = CreateAsset<SoakTesterDefinition>("Rates");
    SoakSession session;
    // Must be declared after the session, from which it is constructed.
    SoakReports reports{session};
};

}

// The argument of SummarizeSession tells whether this is the first summary of the level: true
// begins a row, false brings the same row up to date. Scores of 3000 and 5000 give the average
// 4,000.00, and one win in two games gives 50.00 percent.
TEST_F(ReportTest, OneRowTellsOfAllGamesOfALevel) {
    Begin("001");
    Add(3000, true);
    reports.SummarizeSession(true);
    Add(5000, false);
    reports.SummarizeSession(false);
    reports.FlushSummaryDataTableItems();
    ASSERT_EQ(reports.summaryRows->Count(), 1);
    EXPECT_EQ(Cell(0, "Level"), "001");
    EXPECT_EQ(Cell(0, "# Games"), "2");
    EXPECT_EQ(Cell(0, "Wins"), "1");
    EXPECT_EQ(Cell(0, "Win Rate (%)"), "50.00");
    EXPECT_EQ(Cell(0, "Avg Score"), "4,000.00");

    // A new level leaves the finished row at index 0 and gets its own behind it.
    Begin("002");
    Add(1000, true);
    reports.SummarizeSession(true);
    reports.FlushSummaryDataTableItems();
    ASSERT_EQ(reports.summaryRows->Count(), 2);
    EXPECT_EQ(Cell(1, "Level"), "002");
}

TEST_F(ReportTest, TablesMayBeSorted) {
    // Sorts backwards, by the name of the level or the scenario.
    const auto backwards = [](size_t column) {
        // The column is captured by value, since the comparison is used long after the outer
        // lambda has returned. It is an index into the fields of a row, not into the list of
        // columns.
        return [column](const SoakReports::Row &a, const SoakReports::Row &b) {
            return b->fields[column]->ToString().compare(a->fields[column]->ToString());
        };
    };
    reports.summaryRows->SetComparison(backwards(2));
    // With room for two rows, the third level pushes out the one that comes last in the order.
    // Sorted backwards that is 001, so 003 and 002 remain.
    definition->maxSummaryLines = 2;
    for (const char *const level : {"001", "002", "003"}) {
        Begin(level);
        // One summary begins the row and two update it. The count of 3 below shows that an update
        // still finds its row after sorting has moved it.
        for (const bool isFirst : {true, false, false}) {
            Add(1000, true);
            reports.SummarizeSession(isFirst);
        }
    }
    ASSERT_EQ(reports.summaryRows->Count(), 2);
    for (const auto &[row, level] : {std::pair(0, "003"), {1, "002"}}) {
        EXPECT_EQ(Cell(row, "Level"), level);
        EXPECT_EQ(Cell(row, "# Games"), "3");
    }

    definition->createReportTypes = {SoakTesterDefinition::ReportTypeFlags::ScenariosUsed};
    for (const char *const name : {"a", "b"}) {
        SessionScenario &scenario = session.scenarioList.emplace_back();
        scenario.name = name;
        scenario.deviceGroupMarking.enabled = true;
        scenario.deviceGroupMarking.activateMods.emplace_back().itemId = "mod " + scenario.name;
    }
    reports.scenarioRows->SetComparison(backwards(2));
    reports.SummarizeScenarios({});
    // Only the first scenario is given its mod as allowed, so "mod a" is valid and "mod b" is not.
    // Each call adds two rows, one for the group and one for the mod.
    reports.UpdateScenarioSummary(session.scenarioList[0], {"QA"}, {.modsAllowed = {"mod a"}});
    reports.UpdateScenarioSummary(session.scenarioList[1], {"QA"}, {});
    std::vector<std::string> items;
    for (const SoakReports::Row &row : *reports.scenarioRows)
        items.push_back(row->fields[2]->ToString());
    // Capitals come before small letters in this comparison, so in backward order both "mod" rows
    // stand above the "QA" rows.
    EXPECT_THAT(items, ElementsAre("mod b: Invalid", "mod a: Valid", "QA", "QA"));
}

// A hard level should be won 40 to 60 times in a hundred.
TEST_F(ReportTest, UnwantedWinRatesAreColoured) {
    const auto workbench = ContentLoader::Current().Load<PexlarConfig>("pexlar/Config");
    PexlarConfig::SetInstance(workbench.Get());
    // One rate lies below the wanted range, one inside and one above it. With 100 games, the
    // number of wins is also the rate in percent.
    for (const auto &[wins, isColoured] : {std::pair(20, true), {50, false}, {80, true}}) {
        SCOPED_TRACE(wins);
        Begin("015");
        for (int32_t game = 0; game < 100; ++game)
            Add(1000, game < wins);
        reports.SummarizeSession(true);
        reports.FlushSummaryDataTableItems();
        // Each round begins a new row even though the level is the same, so the row to look at is
        // the last one.
        const Color color = Field(reports.summaryRows->Count() - 1, "Win Rate (%)").Options.MainColor;
        EXPECT_EQ(color == Norvex::DesktopStyle::Current().colors.error, isColoured);
    }
    // The instance is global while the reference to the asset ends with this test, so it is taken
    // back here.
    PexlarConfig::SetInstance(nullptr);
}

TEST_F(ReportTest, NumbersSayOfHowManyTheyAre) {
    Begin("001");
    SoakGameStats game;
    // The level asks for 10 of the first goal and 100 of the second. An average of 2.5 is
    // therefore 25 % of the first, and 5 is 5 % of the second.
    game.levelGoalCountMultiple = {{10, 100}};
    game.powersRegistry = {{"P", 0}};
    session.AddGamePlayed(std::move(game));
    const DataTableItem firstGoal{.statType = 0}, firstPower{.statType = int32_t(StatType::POWER_1_USAGE)};
    // statType is the index of the first goal, and the values belong to the goals from there on.
    // Brackets appear only around several values, and an index without a goal, such as 3 here,
    // gives "N/A".
    EXPECT_EQ(SoakColumns::AppendGoalPct(session, {2.5F, 5}, firstGoal), "[2.5 (25%), 5 (5%)]");
    EXPECT_EQ(SoakColumns::AppendGoalPct(session, {2.5F}, firstGoal), "2.5 (25%)");
    EXPECT_EQ(SoakColumns::AppendGoalPct(session, {2.5F}, {.statType = 3}), "N/A");
    EXPECT_EQ(SoakColumns::AppendPowersName(session, {1.5F}, firstPower), "1.5 (P)");
}

TEST_F(ReportTest, AsksForPlayersWinRate) {
    // The order of the facts is fixed, as ParseInputs gives them their names by position. Only the
    // difficulty is quoted in the result; the others must be numbers.
    std::vector<std::string> facts{"0.42", "hard", "1", "5", "3", "0", "2", "1"};
    EXPECT_EQ(WinrateRegressorModelRunner::ParseInputs(facts),
              R"({"winrate":0.42,"difficulty":"hard","gameMode":1,"numColors":5,"goalCount":3,"conveyorBelt":0,)"
              R"("chocolate":2,"fruitRoll":1})");
    // Position 2 is the game mode. A single bad fact yields no text at all and exactly one error
    // that names it.
    facts[2] = "many";
    EXPECT_EQ(WinrateRegressorModelRunner::ParseInputs(facts), std::nullopt);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Invalid gameMode input.")));
}

TEST_F(ReportTest, StarsCostWhatTheGamesBring) {
    Begin("057");
    for (const float score : {5000.0F, 6000.0F, 10'000.0F})
        Add(score, true);
    // The expected scores are 12 %, 80 % and 140 % of 6000, the middle one of the three games.
    EXPECT_THAT(PexlarProjectHelpers_SoakTester::CalcStarScores(&session),
                ElementsAre("720, 4800, 8400", "720, 4800, 8400"));
}

TEST_F(ReportTest, TellsWhatALevelConsistsOf) {
    SoakColumns::SummaryDB columns;
    PexlarProjectHelpers_SoakTester::SetupCustomSummaryHeader(&columns);
    // The second call is deliberate: setting up the header again must not add the columns twice,
    // so the size stays 33.
    PexlarProjectHelpers_SoakTester::SetupCustomSummaryHeader(&columns);
    EXPECT_EQ(columns[SoakTesterDefinition::SessionType::Custom1].size(), 33);
    columns.insert(SoakColumns::summaryDB().begin(), SoakColumns::summaryDB().end());
    using Type = SoakTesterDefinition::SessionType;
    // The tables for moves and scenarios are put under further keys of the same map, so that one
    // loop can check the tooltips of all columns.
    columns[Type::Custom2] = SoakColumns::perMoveTableDesc();
    columns[Type::Custom3] = SoakColumns::scenarioTableDesc();
    for (const auto &[type, ofType] : columns) {
        for (const DataTableItem &column : ofType)
            EXPECT_NE(column.tooltip, "") << column.headerStr;
    }

    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    config->configDB = {ContentLoader::Current().Load<HouseRules>("pexlar/board/HouseRules")};
    PexlarConfig::SetInstance(config.get());
    Begin("016");
    using Colors = MatchGame::BlockModelFactoryDefinitionOf<MatchGame::RandomBlockModelFactory>;
    auto &colors = dynamic_cast<Colors &>(*session.curLevelDef->ActiveBoardState()->colorFactory);
    // Switches off the first colour. Five remain with an equal share, so each of them has 100 / 5
    // = 20 percent. The facts keep the original positions: there is no spawnColorPct0, and the
    // first colour still in play is number 1.
    colors.prototype.blocks[0].block.enabled = false;
    const auto facts = std::make_shared<SoakCachedData>();
    PexlarProjectHelpers_SoakTester::InjectCustomSummaryData(&session, facts);
    EXPECT_EQ((*facts)["indicator"], Value("0:N"));
    EXPECT_EQ((*facts)["goal1"], Value("Strawberry, 18"));
    EXPECT_EQ((*facts)["moves"], Value(24));
    EXPECT_EQ((*facts)["numColors"], Value(5));
    EXPECT_FALSE(facts->contains("spawnColorPct0"));
    EXPECT_EQ((*facts)["spawnColorPct1"], Value(20.0f));
    EXPECT_EQ((*facts)["spawnEasyColorPct1"], Value(20.0f));
}

}
