/*
 * Plays swaps on small boards and checks what matches, breaks, scores and spawns, and that a
 * simulation run ahead on a clone agrees with the real game without touching it. The fixture puts
 * the match mechanic into a looping list, so that one resolve goes on through the cascades, and
 * the same mechanic decides whether a swap is legal. Tests change the shapes, effects or combos
 * through the shared definitions before they start a board. Scores are gathered through an event,
 * one entry for each match.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;

namespace {

// A board with a special block, swaps, and matches that are repeated until nothing matches any more.
struct MatchTest : testing::Test {
    MatchTest() {
        // The order matters, since the first shape that fits wins. The lines of four come before
        // those of three, or a line of four would be taken as three blocks and make no special.
        match.prototype.matchShapes = &test.DefineShapes(
            {TestBoard::ShapeOf({"xxxx"}, &special), TestBoard::ShapeOf({"x", "x", "x", "x"}, &special),
             TestBoard::ShapeOf({"xxx"}), TestBoard::ShapeOf({"x", "x", "x"})});
        test.AddList("Turn", {&match, &test.DefineMechanic<IncrementCascades>("Cascades")}).prototype.looping = true;
        test.AddInput<SwapInput>({&match});
    }
    // Subscribes once the board has started. Earlier scores are kept, so a test that starts
    // several boards clears the list itself.
    void Start(std::vector<std::string> rows) {
        test.Start(std::move(rows));
        test.simulator->onScoreDelta.Add([&](int32_t score, Queue &) { scores.push_back(score); });
    }

    // An empty board that fills, refills and shuffles by itself.
    void StartEndless() {
        // Relies on the constructor having added the looping list first, as the cast is not
        // checked. Placed inside that list, the refill runs in the same loop as the match, so that
        // new blocks can match in the next pass.
        static_cast<MechanicListDefinitionOf<MechanicList> &>(*test.rules.mechanics[0])
            .definitions.push_back(&test.DefineMechanic<Populate>("Populate"));
        test.AddMechanic<Shuffle>("Shuffle").matchShapes = match.prototype.matchShapes;
        test.SpawnColors();
        Start(std::vector<std::string>(7, "......."));
    }
    MatchMaker::Move AnyMove(const Simulator &simulator, RandomGenerator &player) {
        std::vector<MatchMaker::Move> moves;
        MatchMaker(0).FindMoves(simulator.Board(), *match.prototype.matchShapes, MatchCombos(nullptr), moves);
        // With `at`, an index outside the list throws, so a board without any move ends the test
        // instead of reading past the end.
        return moves.at(player.NextInt(0, moves.size()));
    }

    // The board must be declared first, because the members below are initialized from it and the
    // constructor uses them.
    TestBoard test;
    BlockDefinition &special = test.DefineSpecial('S', "Special", {{Key::SpawnScore, 50}});
    MechanicDefinitionOf<Match> &match = test.DefineMechanic<Match>("Match");
    std::vector<int32_t> scores;
};

TEST_F(MatchTest, ASwapMatchesBothWaysAndMakesASpecial) {
    test.AddGoal('R', 10);
    test.AddGoal('B', 3);
    Start({"YGGRYB", "GYRBBY", "RRBRYG"});
    // The swap completes RRRR in the bottom row and BBB in the middle one. Four blocks at 10 each
    // and the spawn score of 50 make 90. The second match of the turn counts double, so three
    // blocks give 30 * 2 = 60. Both are found in the same pass, which is why there is one cascade.
    EXPECT_TRUE(test.Swap({2, 0}, {2, 1}));
    EXPECT_EQ(test.Rows(), "YGGRYB\n"
                           "GY...Y\n"
                           "..S.YG");
    EXPECT_EQ(test.At(2, 0)->VariantIndex(), 0);
    EXPECT_THAT(scores, ElementsAre(90, 60));
    EXPECT_EQ(test.simulator->GetBlockGoalSet()->Goals()[0].count, 6);
    EXPECT_EQ(test.simulator->GetBlockGoalSet()->Goals()[1].count, 0);
    EXPECT_EQ(test.simulator->CurrentMoveCount(), 19);
    EXPECT_EQ(test.simulator->CascadesCount(), 1);
}

TEST_F(MatchTest, AWholeTurnWithRefill) {
    auto &moves = test.Make<AvailableBoardMovesHelperDefinition>("Moves");
    match.prototype.matchShapes = moves.settings.matchShapes = &test.DefineShapes();
    static_cast<MechanicListDefinitionOf<MechanicList> &>(*test.rules.mechanics[0])
        .definitions.push_back(&test.DefineMechanic<Populate>("Populate"));
    test.AddMechanic<Shuffle>("Shuffle").matchShapes = match.prototype.matchShapes;
    // The swap lines up three Rs in the middle row for 30 points. The blocks above them fall, and
    // G, Y and R fill the top from left to right. The new G completes a column of three for 30 * 2
    // = 60. The remaining Y, R and B then fill that column from the bottom up, and nothing matches
    // any more.
    test.SpawnFrom("GYRYRB");
    Start({"RGBR", "GRRB", "BGYG"});
    EXPECT_TRUE(test.Swap({3, 1}, {3, 2}));
    EXPECT_EQ(test.Rows(), "RBYR\n"
                           "GRBB\n"
                           "BYYG");
    EXPECT_THAT(scores, ElementsAre(30, 60));
    EXPECT_EQ(test.simulator->CascadesCount(), 2);
    // Moving the R at {1, 1} up brings down the B above it, which makes GBBB. No other swap may be
    // found.
    EXPECT_THAT(moves.Create()->FindBlocks(test.Board()), ElementsAre(MatchMaker::Move{{{1, 1}, {1, 2}}}));
}

TEST_F(MatchTest, AnIdleSwapIsTakenBack) {
    Start({"RGB", "GBR"});
    std::vector<std::pair<Vector2Int, Vector2Int>> refused;
    test.simulator->onInvalidSwap.Add(
        [&](const Vector2Int &from, const Vector2Int &to, Queue &) { refused.emplace_back(from, to); });
    // The blocks return to their places, no move is used up, and the event reports the refusal.
    // The swap of distant cells further down is refused earlier, without the event.
    EXPECT_FALSE(test.Swap({0, 0}, {1, 0}));
    EXPECT_EQ(test.Rows(), "RGB\nGBR");
    EXPECT_EQ(test.simulator->CurrentMoveCount(), 20);
    EXPECT_EQ(refused.size(), 1u);
    EXPECT_FALSE(test.Swap({0, 0}, {2, 0})) << "No neighbours: nothing even moves";
    EXPECT_EQ(refused.size(), 1u);
    EXPECT_FALSE(test.simulator->GetInput<SwapInput>()->HasValue());
}

TEST_F(MatchTest, ShapesDecideWhatBreaks) {
    struct Case {
        const char *what;
        std::vector<std::string> rows;
        std::string after;
        std::vector<int32_t> scores;
    };
    auto &effects = test.Make<MatchSpawnEffectDefinition>("Effects");
    // Besides the special, this lets one matching block next to the line break as well. In the
    // board with ".R.R" on top, one of the two upper blocks goes and the other stays: five blocks
    // at 10 and the spawn score of 50.
    effects.blockSpawnEffectList.push_back({.spawnBlockDefinition = &special, .breakStraggler = true});
    match.prototype.matchSpawnEffectList = {&effects};
    Shape crossing = TestBoard::ShapeOf({"x", "x", "x"});
    // A row across the column is broken too, but only from three blocks on, with the crossing cell
    // included. In "RRG" it has two, so the second R stays. In the plus it has one on either side
    // of the column, and all five blocks break for 50.
    crossing.breakPerpendicular = 3;
    match.prototype.matchShapes =
        &test.DefineShapes({TestBoard::ShapeOf({"xxxx"}, &special), crossing, TestBoard::ShapeOf({"xxx"})});
    for (const Case &board : {
             Case{"The first shape wins, then the rest is tried again",
                  {"R...", "R...", "R...", "RRRR"},
                  "....\n....\n....\nS...",
                  {90, 60}},
             Case{"Two matches of one group", {"RRRGRRR"}, "...G...", {30, 60}},
             Case{"One block that is left over breaks too", {".R.R", "RRRR"}, "...R\nS...", {50 + 50}},
             Case{"A line across is taken when it is long enough", {"R..", "RRG", "R.G"}, "...\n.RG\n..G", {30}},
             Case{"Both sides count together", {".R.", "RRR", ".R."}, "...\n...\n...", {50}},
         }) {
        scores.clear();
        Start(board.rows);
        test.simulator->Resolve("Matches");
        EXPECT_EQ(test.Rows(), board.after) << board.what;
        EXPECT_EQ(scores, board.scores) << board.what;
    }
}

TEST_F(MatchTest, SpecialsAreMadeWhereTheyMay) {
    struct Case {
        const char *what;
        std::function<void(MatchSettings &)> change;
        bool isLevelOver;
        std::string after;
        int32_t score;
    };
    auto &settings = match.prototype;
    settings.preventBlockCreationOnLevelEnd = true;
    // The cases build on each other, because a changed setting is not reset. The percentage
    // therefore still holds in the last one: the four blocks give 40, and a spawn score of 50
    // makes it 40 * 50% = 20. A special that may not be made still affects the score in both cases
    // without one.
    for (const Case &board : {
             Case{"The cell that changed last", [](MatchSettings &) {}, false, "..S.G", 90},
             Case{"Not after the end", [](MatchSettings &) {}, true, "....G", 90},
             Case{"A percentage", [](MatchSettings &match) { match.useSpawnScoreAsMultiplier = true; }, false, "..S.G",
                  20},
             Case{"Not over pieces", [&](MatchSettings &match) { match.doNotSpawnOver = {&test.piece}; }, false,
                  "....G", 20},
         }) {
        board.change(settings);
        scores.clear();
        Start({"RRRRG"});
        // Marks the third cell as the one changed last, which decides where in the line the
        // special appears.
        test.Board().GetTileModel({2, 0}).changeIteration = 7;
        test.simulator->SetBoolData(Simulator::DataKey::GameOver, board.isLevelOver);
        test.simulator->Resolve("Match");
        EXPECT_EQ(test.Rows(), board.after) << board.what;
        EXPECT_THAT(scores, ElementsAre(board.score)) << board.what;
    }
}

// Lists the names of the commands, such as "SwapBlocks" or, for a nested queue, "[BreakBlock CreateBlock]".
std::string Names(const Queue &queue) {
    std::string names;
    for (const Command *command : queue.Commands()) {
        // A queue is itself a command, so the cast tells the two apart. An empty nested queue
        // still shows, as "[]".
        const auto *nested = dynamic_cast<const Queue *>(command);
        names += names.empty() ? "" : " ";
        names += nested ? "[" + Names(*nested) + "]" : std::string(Type::OfObject(*command).Name());
    }
    return names;
}

TEST_F(MatchTest, BlocksFlyIntoTheirSpecial) {
    auto &effects = test.Make<MatchSpawnEffectDefinition>("Effects");
    effects.blockSpawnEffectList.push_back({.spawnBlockDefinition = &special, .combineBlocks = true});
    match.prototype.matchSpawnEffectList = {&effects};
    match.prototype.cascadeSounds = {-1, 4};
    match.prototype.swapAudioClipIndex = 3;
    // Replaces the looping list by the match alone, so the queue holds the commands of one pass
    // and none from a cascade counter.
    test.rules.mechanics = {&match};
    Start({"GGRG", "RRGR"});
    Queue &queue = test.simulator->RecordingQueue();
    test.simulator->InjectInput<SwapInput>("Test", DualVector2{{2, 0}, {2, 1}});
    test.simulator->Resolve("Swap", &queue);
    EXPECT_EQ(test.Rows(), "..S.\n..S.");
    const std::string flies = " AnimateBlock MoveBlock";
    std::string breaks;
    for (int i = 0; i < 8; i++)
        breaks += " [[BreakBlock]]";
    // The swap makes GGGG above RRRR. In each line three blocks fly to the cell of the fourth,
    // hence three pairs of commands per match. The eight blocks break after both matches have been
    // announced, and the two specials are created last. The one sound is that of the swap.
    EXPECT_EQ(Names(queue), "ResolveStart [[SwapBlocks PlayAudio]] [[MatchedBlocks" + flies + flies + flies +
                                "] [MatchedBlocks" + flies + flies + flies + "]" + breaks +
                                " [CreateBlock] [CreateBlock]] [IncrementMove] [] ResolveEnd");
}

// A turn has the same result whether its commands are recorded or, as when looking ahead, only counted.
TEST_F(MatchTest, LookingAheadEqualsPlaying) {
    StartEndless();
    Simulator &live = *test.simulator;
    live.Resolve("Fill");
    // The player draws from a generator of its own, so that choosing a move does not advance the
    // random state of the board.
    RandomGenerator player(3);
    // One clone is used again for all turns, so anything that CopyFrom fails to replace would
    // carry over and make a later turn differ.
    Simulator clone;
    for (int turn = 0; turn < 40; turn++) {
        const MatchMaker::Move move = AnyMove(live, player);
        live.InjectInput<SwapInput>("Test", DualVector2{move[0], move[1]});
        // Copied after the input was injected, so that the clone resolves the same swap.
        clone.CopyFrom(live);
        EXPECT_TRUE(clone.Resolve("Look ahead", &clone.CountingQueue()));
        EXPECT_TRUE(live.Resolve("Play", &live.RecordingQueue())) << "Every legal move does something";
        ASSERT_EQ(test.RowsOf(clone.Board()), test.Rows());
        ASSERT_TRUE(clone.Board().Equals(live.Board()));
        // Equal boards are not enough. If one side had drawn an extra random number, the next
        // refills would drift apart.
        ASSERT_EQ(clone.Board().random.State(), live.Board().random.State());
        ASSERT_EQ(clone.CascadesCount(), live.CascadesCount());
        live.ReleaseCommands();
    }
}

TEST_F(MatchTest, FiftyMovesAheadLeaveNoTrace) {
    test.AddGoal('R', 500);
    StartEndless();
    Simulator &live = *test.simulator;
    Queue &queue = live.RecordingQueue();
    live.Resolve("Fill", &queue);
    live.SetCurrentMoveCount(60);
    live.AddProtectedBlockKey(*test.At(3, 3), false, false);
    // The live board is copied before the clone plays, since there must be something independent
    // to compare it with afterwards.
    BoardModel board;
    board.CopyFrom(live.Board());
    const std::string filled = test.Rows();
    const std::string commands = Names(queue);
    const int32_t goal = live.GetBlockGoalSet()->TotalGoalCount();
    // Filling the board may already have scored. Cleared here, the list must stay empty, which
    // shows that the clone's matches do not reach the listeners of the live game.
    scores.clear();

    const std::unique_ptr<Simulator> clone = live.Clone();
    RandomGenerator player(5);
    for (int turn = 0; turn < 50; turn++) {
        const MatchMaker::Move move = AnyMove(*clone, player);
        clone->InjectInput<SwapInput>("Test", DualVector2{move[0], move[1]});
        ASSERT_TRUE(clone->Resolve("Look ahead", &clone->CountingQueue()));
    }
    // Fifty of the 60 moves are used up on the clone, while the live game below must still have
    // 60.
    EXPECT_EQ(clone->CurrentMoveCount(), 10);
    EXPECT_LT(clone->GetBlockGoalSet()->TotalGoalCount(), goal);

    EXPECT_TRUE(live.Board().Equals(board));
    EXPECT_EQ(live.Board().random.State(), board.random.State());
    EXPECT_EQ(Names(queue), commands);
    EXPECT_TRUE(live.HasProtectedBlockKey(*test.At(3, 3)));
    EXPECT_EQ(live.CurrentMoveCount(), 60);
    EXPECT_EQ(live.GetBlockGoalSet()->TotalGoalCount(), goal);
    EXPECT_THAT(scores, ElementsAre());

    // A fresh start with the same definitions has to give the same board. It would not if playing
    // the clone had altered an asset that both games share.
    Start(std::vector<std::string>(7, "......."));
    test.simulator->Resolve("Fill");
    EXPECT_EQ(test.Rows(), filled) << "The same assets still make the same board";
}

// A board for combos of two special blocks, which are swapped with each other.
struct ComboTest : MatchTest {
    ComboTest() {
        // The base fixture defines the special without this property, so its other tests are not
        // affected by combos.
        test.SetProperty(special, Key::Comboable, 1);
        match.prototype.matchCombos = &combos;
    }
    // Call it after Start, as it listens to the current simulator. The letter and colour are noted
    // during the event, while the target is still at hand.
    void Watch() {
        test.simulator->onBreakBlock.Add([&](BreakContext &context, uint32_t, Queue &) {
            hits.push_back(test.LetterOf(context.target));
            colors.push_back(context.target->VariantIndex());
        });
    }

    // It may also break by itself, unlike the special above, which has no such property. The test
    // without a combo depends on that difference.
    BlockDefinition &rocket = test.DefineSpecial('T', "Rocket", {{Key::Comboable, 1}, {Key::BreakableSingle, 1}});
    MatchCombosDefinition &combos = test.Make<MatchCombosDefinition>("Combos");
    std::string hits;
    std::vector<int32_t> colors;
};

TEST_F(ComboTest, TwoSpecialsSetOffTheirCombo) {
    combos.combos.push_back({.block0 = &special,
                             .block1 = &rocket,
                             .primaryBlock = &rocket,
                             .passVariant = &special,
                             .cloneAndBreakSecondaryBlock = true,
                             .replaceSecondaryBlockDefinition = &test.piece});
    // Set before the start, so that the S on the board gets colour 2. Passed on to the rocket and
    // to the piece that replaces the clone, it makes that piece a B, the last letter of "TSB".
    test.Legend('S').variants[0].variantIndex = 2;
    Start({"GSTG"});
    Watch();
    EXPECT_TRUE(test.Swap({1, 0}, {2, 0}));
    EXPECT_EQ(hits, "TSB") << "The rocket leads, and a piece breaks after the other one";
    EXPECT_THAT(colors, ElementsAre(2, 2, 2)) << "All in the colour that was passed on";
    EXPECT_EQ(test.Rows(), "G..G");
    EXPECT_EQ(test.simulator->CurrentMoveCount(), 19);
}

TEST_F(ComboTest, WithoutAComboASpecialBreaksAlone) {
    // The special is the first block of this combo, so it would have to be the one that is moved.
    // Here the rocket is moved instead, from {2, 0} to {1, 0}, and breaks there by itself while
    // the special survives in the cell it was swapped into.
    combos.combos.push_back({.block0 = &special, .block1 = &rocket, .orderMatters = true});
    Start({"GSTG"});
    Watch();
    EXPECT_TRUE(test.Swap({2, 0}, {1, 0})) << "The rocket was moved, which is the wrong order";
    EXPECT_EQ(hits, "T");
    EXPECT_EQ(test.Rows(), "G.SG");
}

}
