/*
 * Checks the game's tuning adapters, alone and together. A test chooses a level, sets what is
 * known of the player and often configures a table. RecordFor then gives the record of one
 * adapter, and TunedBoard a board with the tuning applied. Facts set on the player stay for the
 * rest of a test, so later expectations often rest on earlier steps. Making a record can itself
 * change state, such as a cooldown or a start time.
 */
#include "Game/Tuning/TuningFixture.h"

#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/EventKit/Level/IBlockSpawningEvent.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"
#include "Game/Retention/FakeGifts.h"
#include "Game/Tuning/CascadesTuningAdapters.h"
#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"

#include "MatchGame/Levels/SimplePlayer.h"

#include "Engine/Utilities/TimeFormat.h"

#include <gmock/gmock.h>

namespace Tarrowby {

using MatchGame::CascadesGeneratorTuningData;
using MatchGame::CascadesGeneratorV2TuningData;
using MatchGame::DynamicColorWeightsTuningData;
using MatchGame::EveryoneHardDeltaTuningData;
using MatchGame::GlobalBlockInjectorTuningData;
using Norvex::TimeFormat;

TEST_F(TuningTest, TheGamesOwnTuningBeginsWhereItShould) {
    // Each case has a level, its losses and what the board should show when it starts from 20
    // moves. No table is configured here, so the limits are those of the game's own configuration:
    // colours need level 14 and two losses, for instance.
    const std::tuple<int32_t, int32_t, std::string> cases[] = {{13, 9, "20 moves"},
                                                               {14, 1, "20 moves"},
                                                               {14, 2, "20 moves, colours"},
                                                               {60, 3, "22 moves, colours, points"},
                                                               {61, 6, "24 moves, colours, curve"},
                                                               {96, 0, "20 moves, cookies"}};
    for (const auto &[level, losses, expected] : cases) {
        Choose(level);
        SetFailedAttempts(level, losses);
        // The same number goes in twice because the colours go by the failed attempts at a level
        // and the move factor by the losses in a row.
        The<PlayStats>().SetConsecutiveLosses(losses);
        const auto board = TunedBoard(level, 20);
        // A record can exist with a ratio of 0, which leaves the colours as they are, so the ratio
        // is checked as well as the pointer.
        const auto *colours = board->GetTuningData<DynamicColorWeightsTuningData>();
        EXPECT_EQ(ToText(board->InitialMoveCount()) + " moves" + (colours && colours->dynamicRatio ? ", colours" : "") +
                      (board->GetTuningData<CascadesGeneratorTuningData>() ? ", points" : "") +
                      (board->GetTuningData<CascadesGeneratorV2TuningData>() ? ", curve" : "") +
                      (board->GetTuningData<GlobalBlockInjectorTuningData>() ? ", cookies" : ""),
                  expected)
            << level;
    }
}

TEST_F(TuningTest, TheGamesRulesLetEachInjectorBringItsBlocks) {
    // Plays until a cookie is on the board or the 60 moves are used up. A false result therefore
    // means that none was seen after any move of a whole game.
    const auto bringsCookie = [&](int32_t level) {
        Choose(level);
        const auto board = TunedBoard(level, 60);
        board->Finalize();
        MatchGame::SimplePlayer player(MatchGame::SimplePlayer::Hopeless, 1);
        bool hasCookie = false;
        while (!hasCookie && board->CurrentMoveCount() > 0) {
            MatchGame::SimplePlayer::Make(player.ChooseMove(*board).value(), *board);
            board->Resolve("Test");
            board->Board().ForEachBlock(
                [&](const auto &block) { hasCookie |= block.name == MatchGame::NameId("Cookie"); });
        }
        return hasCookie;
    };
    EXPECT_FALSE(bringsCookie(95));
    EXPECT_TRUE(bringsCookie(96));

    // Both generators below get this same block. Their levels, 20 and 21, lie under 96, where the
    // cookies of the game's own injector begin, so a cookie there must come from the generator.
    const std::string cookie =
        R"("maxSpawnBlocks":1,"spawnBlocks":[{"blockType":"Cookie","variantType":"CookieLayers"}])";
    Configure<CascadesGeneratorConfig>(R"([{"enabled":true,"maxLevel":20,"activationPointList":[
        {"movesPct":90,"movesDirection":-1,"goalsPct":1,"goalsDirection":1,)" +
                                       cookie + "}]}]");
    EXPECT_TRUE(bringsCookie(20));
    // The first generator stays configured but ends at level 20, so it cannot bring the cookie to
    // 21. The entries of "data" are chosen by difficulty, and the curve is in the third.
    Configure<CascadesGeneratorV2Config>(R"([{"enabled":true,"maxLevel":21,"data":[{},{},{"activationCurve":[
        {"movesPct":100,)" + cookie + "},{}]}]}]");
    EXPECT_TRUE(bringsCookie(21));
}

TEST_F(TuningTest, AnEntryWithoutDaysLeavesTheWinsOfEarlierDays) {
    const auto wins = The<PlayStats>().AverageWinsData();
    wins.AddWins(TimeFormat::NowCached() - 2 * 24 * 3600, 4);
    Choose(20);
    // Making the record is the step under test: it must not clear away the wins of two days ago.
    ASSERT_TRUE(RecordFor<EveryoneHardDeltaTuningData>(20));
    // The average is 4 and not 4 / 7, so days without wins do not count.
    EXPECT_EQ(wins.GetAverageWinsFromLastDays(7), 4);
}

TEST_F(TuningTest, DeltasComeBeforeTheFactorAndItsBound) {
    // Level 57 is built from the bundle levels/020, so both deltas apply: 18 - 1 - 2 = 15.
    Configure<LevelDeltasConfig>(R"({"dp":{"57":{"moveAdjustment":-1},"levels/020":{"moveAdjustment":-2}}})").Apply();
    Configure<EveryoneHardDeltaConfig>(R"([{"enabled":true,"changeMax":1.2,
        "consecutiveLossesModifier":[{"losses":2,"change":0.1},{"losses":4,"change":0.3}]}])");
    Choose(57);
    // Three losses reach only the first entry, and 15 * 1.1 = 16.5 ends as 16. Four reach the
    // second, whose 1.3 is held to the bound of 1.2, and 15 * 1.2 = 18. Without the bound it would
    // be 19.
    for (const auto &[losses, moves] : {std::pair(0, 15), {3, 16}, {4, 18}}) {
        The<PlayStats>().SetConsecutiveLosses(losses);
        EXPECT_EQ(TunedBoard(57, 18)->InitialMoveCount(), moves) << losses;
    }
}

TEST_F(TuningTest, EachTableChoosesItsFactor) {
    auto &overrides = AdapterOf<EveryoneHardDeltaTuningAdapter>().overrides;
    // The whole set is replaced here, so the single fields below have to be set after it.
    overrides = {{.AVG_WINS_OVERRIDE = 3,
                  .WINS_OVERRIDE = 2,
                  .LAST_PURCHASE_PRICE_OVERRIDE = 25,
                  .ROUNDS_AFTER_LAST_PURCHASE_OVERRIDE = 6,
                  .ROUNDS_PER_SESSION_OVERRIDE = 2}};
    overrides.TIMEDIFF_OVERRIDE = 7200;
    overrides.WINSTREAK_OVERRIDE = overrides.LOSSES_OVERRIDE = overrides.LAPSED_ACTIVATE_DAYS_OVERRIDE = 3;
    overrides.PASSED_HOURS_OVERRIDE = 10;
    overrides.REACH_EOC_OVERRIDE = true;
    // Exactly five hours have passed since the last start. A cooldown of five hours is not over
    // then, so the case that sets one expects a factor of 1.
    The<Sessions>().SetLastStartAt(The<Sessions>().CurrentStartAt() - 5 * 3600);
    // The tables differ in which entry wins. With a streak of 3, the first listed entry that is
    // reached gives 1.1, though a later one is closer. For average wins the last of two equal
    // entries counts, for losses the first. A purchase 6 rounds ago is past the 3 rounds of the
    // dearer entry, so the cheaper one applies. Content 10 hours old takes the narrowest window
    // that holds it, 24 hours, as the limit of 10 is exclusive.
    const std::pair<std::string, float> cases[] = {
        {R"("winstreakMoveChange":[{"winsAtCap":4,"change":0.3},{"winsAtCap":1,"change":0.1},{"winsAtCap":3}])", 1.1f},
        {R"("avgWinsModifier":[{"wins":2,"change":0.1},{"wins":2,"change":0.2},{"wins":4,"change":0.3}])", 1.2f},
        {R"("consecutiveWinsModifier":[{"wins":2,"change":-0.1},{"wins":1,"change":0.2}])", 0.9f},
        {R"("consecutiveLossesModifier":[{"losses":2,"change":0.1},{"losses":2,"change":0.3}])", 1.1f},
        {R"("purchasesModifier":[{"minPrice":5,"roundsDuration":10,"change":0.1},
                                 {"minPrice":20,"roundsDuration":3,"change":0.2}])",
         1.1f},
        {R"("newContentModifier":[{"newerThanHours":10},{"newerThanHours":48},{"newerThanHours":24,"change":0.2}])",
         1.2f},
        {R"("newSessionCooldownHours":5,"newSessionModifier":[{"roundsDuration":2,"change":0.1}])", 1},
        {R"("newSessionModifier":[{"roundsDuration":1},{"roundsDuration":5},{"roundsDuration":2,"change":0.1}])", 1.1f},
        {R"("beforeEocEnabled":true,"beforeEoc":{"tier1Period":3600,"tier2Period":86400,"tier2Modification":0.2})",
         1.2f},
        {R"("lapsedModifier":[{"daysDuration":2},{"daysDuration":9,"change":0.5},{"daysDuration":3}])", 1.3f},
        {R"("cappedPostProcessLapsed":true,"lapsedModifier":[{"daysDuration":9,"change":0.5}])", 1.5f},
        {R"("consecutiveWinsModifier":[{"change":-0.5}])", 0.8f},
        {R"("minLevel":21,"consecutiveWinsModifier":[{"change":0.1}])", 1}};
    Choose(1);
    for (const auto &[table, factor] : cases) {
        // The bounds are written differently: changeMin is a change, so the lowest factor is 1 -
        // 0.2 = 0.8, but changeMax is the highest factor itself. The lapsed change of 0.5 is thus
        // cut to 1.3, unless "cappedPostProcessLapsed" lets it reach 1.5.
        Configure<EveryoneHardDeltaConfig>(R"([{"enabled":true,"changeMin":-0.2,"changeMax":1.3,)" + table + "}]");
        // Making a record switches the overrides off again, so they have to be switched on for
        // each case.
        overrides.ENABLE_OVERRIDES = true;
        EXPECT_FLOAT_EQ(RecordFor<EveryoneHardDeltaTuningData>(1)->moveModifier, factor) << table;
        EXPECT_FALSE(overrides.ENABLE_OVERRIDES);
    }
}

TEST_F(TuningTest, HelpForAReturnBeginsTheNextDayAndThenRests) {
    Configure<EveryoneHardDeltaConfig>(R"([{"enabled":true,"changeMax":2,"lapsedDaysRequired":7,"lapsedCooldownDays":5,
                                            "lapsedModifier":[{"daysDuration":2,"change":0.25}]}])");
    const int64_t now = TimeFormat::NowCached(), day = 24 * 3600;
    // The columns are the days since help last started, the days away, the factor and whether help
    // starts anew. On day 0 there is none yet, and on day 1 it is 1.25. After 2 days of help and 5
    // of rest, day 7 is still too early. On day 8 a new start needs the full 7 days away, and its
    // factor is 1 because help begins the next day.
    const std::tuple<int64_t, int64_t, float, bool> cases[] = {
        {0, 7, 1, false}, {1, 0, 1.25f, false}, {7, 7, 1, false}, {8, 6, 1, false}, {8, 7, 1, true}};
    for (const auto &[daysSinceStart, daysAway, factor, startsAnew] : cases) {
        // The extra second puts the start just beyond the full number of days.
        const int64_t start = now - daysSinceStart * day - 1;
        The<PlayStats>().SetEHDLapsedModifierActivateTime(start);
        The<Sessions>().SetLastStartAt(now - daysAway * day);
        const auto record = RecordFor<EveryoneHardDeltaTuningData>(1);
        EXPECT_EQ(record->moveModifier, factor) << daysSinceStart;
        EXPECT_EQ(record->details.ends_with("LapsedModifier: { daysDuration: 2, change: 0.25} "), factor != 1);
        EXPECT_EQ(The<PlayStats>().EHDLapsedModifierActivateTime(), startsAnew ? now : start) << daysSinceStart;
    }
}

// No last start is set in this test, and that absence must not pass for a long time away. Both
// tables hold a change for a return and one for a new session, so applying either would move the
// factor from 1 or the ratio from 0.
TEST_F(TuningTest, NobodyHasComeBackInHisFirstSession) {
    const std::string session = R"("newSessionModifier":[{"roundsDuration":9,"change":1}])";
    Configure<EveryoneHardDeltaConfig>(R"([{"enabled":true,"changeMax":2,"lapsedDaysRequired":7,
                                            "lapsedModifier":[{"daysDuration":2,"change":0.25}],)" +
                                       session + "}]");
    Configure<DynamicColorWeightsConfig>(
        R"([{"enabled":true,"maxLevel":99,"returningPlayerData":[{"hours":48,"untilWinsRatios":[60]}],)" + session +
        "}]");
    Choose(20);
    EXPECT_EQ(RecordFor<EveryoneHardDeltaTuningData>(20)->moveModifier, 1);
    EXPECT_EQ(The<PlayStats>().EHDLapsedModifierActivateTime(), 0);
    EXPECT_EQ(RecordFor<DynamicColorWeightsTuningData>(20)->dynamicRatio, 0);
}

TEST_F(TuningTest, TheColourRatioIsTheHighestOfItsSourcesPlusItsTables) {
    Configure<DynamicColorWeightsConfig>(R"([{"enabled":true,"maxLevel":99,"pgbChangeRatio":45,"pgbCooldown":1,
        "attemptsData":{"curve":[{"attempts":2,"changeRatio":10},{"attempts":6,"changeRatio":30}]},
        "timeGapCurve":{"curve":[{"timeGap":3,"changeRatio":22}]},
        "returningPlayerData":[{"hours":48,"untilWinsRatios":[60,50]}],
        "consecutiveWinsModifier":[{"wins":5,"change":-7.9}]}])");
    Choose(20);
    const int64_t now = TimeFormat::NowCached();
    const auto ratio = [&] { return RecordFor<DynamicColorWeightsTuningData>(20)->dynamicRatio; };
    The<Sessions>().SetLastStartAt(now);
    // Between the points of the curve the ratio is interpolated: five attempts give 10 + 20 * 3 /
    // 4 = 25. Nine lie past the last point and keep its 30. The pass with two attempts comes last,
    // which leaves 10 as the ratio for the steps below.
    for (const auto &[attempts, expected] : {std::pair(1, 0), {9, 30}, {5, 25}, {2, 10}}) {
        SetFailedAttempts(20, attempts);
        EXPECT_EQ(ratio(), expected);
    }
    // Three days since the first attempt give 22, which beats the 10 from the attempts. The
    // sources are not added together.
    The<ILevelProgressionManager>().Levels()[20].SetFirstAttemptAt(now - 3 * 24 * 3600);
    EXPECT_EQ(ratio(), 22);

    The<SelectedBoosters>().SetCount("BombBreakerBooster", 1);
    // Each call of `ratio` makes a record, and that uses up the cooldown of 1. The booster's 45
    // therefore comes every second time, with the time gap's 22 in between.
    for (const int32_t expected : {45, 22, 45, 22})
        EXPECT_EQ(ratio(), expected);
    // Without this the booster's 45 could hide the values expected below.
    The<SelectedBoosters>().Reset();

    The<Sessions>().SetLastStartAt(now - 48 * 3600);
    EXPECT_EQ(ratio(), 60);
    The<Sessions>().SetLastStartAt(now);
    // The ratios for a return are taken by the wins since then: one win gives the second, and two
    // are past the end of the list. With no wins the 60 needs a fresh absence of 48 hours, which
    // the line above has taken away, so 22 is left.
    for (const auto &[wins, expected] : {std::pair(1, 50), {2, 22}, {0, 22}}) {
        The<Stats>().SetCurrentReturningPlayerWins(wins);
        EXPECT_EQ(ratio(), expected);
    }
    The<PlayStats>().SetConsecutiveWins(5);
    // The change of -7.9 loses its fraction before it is added: 22 - 7 = 15, where 14.1 would have
    // given 14.
    EXPECT_EQ(ratio(), 15);
    Player().SetUnlockedLevel(21);
    EXPECT_FALSE(RecordFor<DynamicColorWeightsTuningData>(20)) << "A level that is played again";
}

TEST_F(TuningTest, AnEntryIsForThoseItNames) {
    Choose(20);
    SetFailedAttempts(20, 3);
    The<PlayStats>().SetConsecutiveWins(2);
    // A negative maxLevel counts back from the player's last level, so this value stands for level
    // 20 itself, and one less stands for 19 and shuts the level out.
    const std::string toTheEnd = ToText(20 - Player().MaxLevel());
    const std::pair<std::string, bool> cases[] = {{R"("maxLevel":20,"minLevel":20)", true},
                                                  {R"("maxLevel":19)", false},
                                                  {R"("maxLevel":)" + toTheEnd, true},
                                                  {R"("maxLevel":)" + ToText(19 - Player().MaxLevel()), false},
                                                  {R"("maxLevel":-1,"minAttempts":3,"maxAttempts":3)", true},
                                                  {R"("maxLevel":-1,"maxAttempts":2)", false},
                                                  {R"("maxLevel":-1,"maxConsecutiveWins":1)", false},
                                                  {R"("maxLevel":-1,"minConsecutiveWins":3)", false},
                                                  {R"("maxLevel":-1,"payerTypes":"Active,NonPayer")", true},
                                                  {R"("maxLevel":-1,"payerTypes":"Active,Lapsed")", false},
                                                  {R"("maxLevel":-1,"minLTV":1)", false},
                                                  {R"("maxLevel":-1,"openPortalKey":"none")", true},
                                                  {R"("maxLevel":-1,"openPortalKey":"doubleRainbowCake")", false},
                                                  {R"("maxLevel":-1,"newMechanicsRequired":true)", false}};
    for (const auto &[audience, isFor] : cases) {
        // The entry is the same in each case but for the audience, so only that can decide whether
        // there is a record.
        Configure<CascadesGeneratorConfig>(R"([{"enabled":true,"activationPointList":[{}],)" + audience + "}]");
        EXPECT_EQ(bool(RecordFor<CascadesGeneratorTuningData>(20)), isFor) << audience;
    }
}

TEST_F(TuningTest, TheCurveGoesByTheDifficultyAndByTheWinsSinceTheStart) {
    Play();
    Configure<CascadesGeneratorV2Config>(R"([{"enabled":true,"maxLevel":99,"maxConsecutiveWins":1,"data":[{},
        {"activationCurve":[{"goalsPct":7,"spawnBlocks":[{"blockType":"Bomb","weight":3}]}]}]}])");
    // Nine wins in the player's statistics do not break the limit of 1, because this generator
    // counts the wins it has seen itself.
    The<PlayStats>().SetConsecutiveWins(9);
    // A reference to the level's own model, not a copy, so the difficulty set below is what the
    // adapter reads.
    LevelModel &level = Choose(20).modelPrototype;
    // The difficulty is the index into "data": 0 finds an empty entry, 1 the curve, and 2 lies
    // past the end. The pass with 1 comes last because the checks after the loop need the curve.
    for (const int32_t difficulty : {0, 2, 1}) {
        level.difficulty = difficulty;
        EXPECT_EQ(bool(RecordFor<CascadesGeneratorV2TuningData>(20)), difficulty == 1) << difficulty;
    }
    EXPECT_EQ(RecordFor<CascadesGeneratorV2TuningData>(20)->activationCurve.at(0).spawnBlocks.at(0).blockType, "Bomb");
    // The second win takes the count to 2, above the limit of 1.
    for (int win = 0; win < 2; win++)
        Norvex::Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_FALSE(RecordFor<CascadesGeneratorV2TuningData>(20));
}

TEST_F(TuningTest, LiveEventsBringTheirBlocksInPlaceOfTheCookies) {
    struct Spawning : FakeEventModel, IBlockSpawningEvent, IProgressEvent {
        // The block is named after its event, so the joined names show which events took part and
        // in which order.
        std::vector<MatchGame::SpawnData> SpawnBlocks() const override { return {{Id()}}; }
        std::string Id() const override { return name; }
        bool IsActive() const override { return Facts::Of(name); }
        bool CanMakeProgressOnLevelWin() const override { return name != "Stuck"; }
        std::string name;
    } events[3];
    struct Manager : Norvex::IEventModelManager {
        Events AllEvents() const override { return all; }
        Events all;
    };
    const auto manager = std::make_shared<Manager>();
    for (const char *name : {"Acorn", "Berry", "Stuck"}) {
        // The size before the push is the index of the next free event. The manager holds plain
        // pointers, and the array above owns the events.
        events[manager->all.size()].name = name;
        manager->all.push_back(&events[manager->all.size()]);
    }
    Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(manager);
    // Without facts the cookie stays. With Berry as the fact, Acorn brings its block too, while
    // Stuck is left out because it can make no progress on a win.
    for (const auto &[active, expected] : {std::pair("", "Cookie"), {"Berry", "AcornBerry"}}) {
        Facts::Are(active);
        std::string blocks;
        // Declaring the record in the loop's own head keeps it alive while its blocks are walked.
        for (const auto record = RecordFor<GlobalBlockInjectorTuningData>(96); const auto &spawn : record->blockData)
            blocks += spawn.blockType;
        EXPECT_EQ(blocks, expected);
    }
    // The container may keep the manager after this test, while the events end with it, so no
    // pointers to them may stay behind.
    manager->all.clear();
}

TEST_F(TuningTest, BothGiftsForAReturnAddTheirMoves) {
    ProvideAchievement<FakeGifts>();
    Choose(1);
    // Each of the two gifts adds its 2 moves: 20 + 2 + 2 = 24. Inactive gifts add none.
    for (const auto &[facts, moves] : {std::pair("BonusMoves=2", 24), {"BonusMoves=2 Inactive", 20}}) {
        Facts::Are(facts);
        EXPECT_EQ(TunedBoard(1, 20)->InitialMoveCount(), moves) << facts;
    }
}

}
