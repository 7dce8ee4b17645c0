/*
 * Checks the figure by which a board tells how near it is to its goals, and the moves that the
 * greedy player picks with it. The fixture hangs the egg and default calculators on one mechanic;
 * goals and settings go in first, then Begin builds and finalizes the simulator. Measure applies
 * the mechanic and reads the fraction, while the tests alter goals and pieces by hand in between.
 * The last two tests add matching and ask only which swap is chosen.
 */
#include "Game/Levels/ProgressCalculators.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Refill/Populate.h"

#include "MatchGame/TestBoard.h"

#include <gtest/gtest.h>

namespace MatchGame {

namespace {

// On these boards, "e" is an egg, which has to reach a basket, "u".
struct ProgressTest : testing::Test, TestBoard {
    ProgressTest() {
        auto &eggs = Make<Tarrowby::IngredientProgressCalculatorDefinition>("Eggs");
        eggs.collectibleDef = &DefineBlock('e', "Egg", {{Key::Movable, 1}});
        eggs.collectorDef = &DefineBlock('u', "Basket");
        auto &progress = DefineMechanic<PerMoveProgressCalculator>("Progress");
        progress.prototype.progressCalculators = {&eggs};
        progress.prototype.defaultProgressCalculator = &Make<Tarrowby::DefaultProgressCalculatorDefinition>("Default");
        rules.finalizeMechanicDefinition = &progress;
        init.gameMode = "Ingredient";
    }
    void Begin(std::vector<std::string> rows, std::vector<std::string> baskets) {
        Start(std::move(rows), 1, {std::move(baskets)});
        simulator->Finalize();
    }
    // The mechanic has to be applied first, because Progress is read from what it has worked out.
    // The board is a parameter so that a clone can be measured too.
    static double Measure(Simulator &board) {
        auto &calculator = *board.GetMechanic<PerMoveProgressCalculator>();
        calculator.Apply(board.CountingQueue());
        return calculator.Progress();
    }
    // Both models are read before anything is written, and the first cell is emptied so that no
    // model stands in two cells at once. Either one may be null.
    void Exchange(const Vector2Int &first, const Vector2Int &second) {
        BlockModel *one = At(first.x, first.y), *other = At(second.x, second.y);
        Board().SetBlockModel(Vector3Int(first, 0), nullptr);
        Board().SetBlockModel(Vector3Int(second, 0), one);
        Board().SetBlockModel(Vector3Int(first, 0), other);
    }
    int32_t &Wanted() { return simulator->GetBlockGoalSet()->Goals()[0].count; }
    // Taking the lower of each coordinate makes the result independent of the swap's direction:
    // (2, 2) with (2, 1) gives (2, 1), as does the reverse.
    Vector2Int CellOfGreedyMove() {
        const MatchMaker::Move move = SimplePlayer(SimplePlayer::Greedy, 1).ChooseMove(*simulator).value();
        return {std::min(move[0].x, move[1].x), std::min(move[0].y, move[1].y)};
    }
    void AddMatching() {
        DefineBlock('#', "Wall");
        auto &match = DefineMechanic<Match>("Match");
        match.prototype.matchShapes = &DefineShapes();
        AddList("Turn", {&match, &DefineMechanic<Populate>("Populate")}).prototype.looping = true;
        AddInput<SwapInput>({&match});
    }
};

TEST_F(ProgressTest, EarlierBoardsCountAsCollectedAndLaterOnesDoNot) {
    struct : BoardServices {
        const AbstractLevelDefinition *CurrentLevel() const override { return &level; }
        LevelDefinition level;
    } services;
    services.level.boardSimulatorPrototypes.resize(4);
    // All four boards share the fixture's own board, so each asks for 10 and the level for 40.
    // With index 1, one board lies behind: 10 + 5 collected gives 15 / 40.
    for (BoardSimulatorComponent &board : services.level.boardSimulatorPrototypes)
        board.boardStateDefinition = &level;
    AddGoal('R', 10);
    init.services = &services;
    init.boardIndex = 1;
    Begin({"R"}, {"."});
    Wanted() -= 5;
    EXPECT_EQ(Measure(*simulator), 15.0 / 40);
}

TEST_F(ProgressTest, AnEggCountsForTheWayThatItHasCome) {
    AddGoal('e', 4);
    Begin({"e.e", "RGB", "GBR", "BRG", "RGB"}, {"...", "...", "...", "...", "uu."});
    Exchange({0, 4}, {0, 2});
    // The egg has come from height 4 to 2, with its basket at 0, which is half its way. The clone
    // must know where the egg started.
    EXPECT_EQ(Measure(*simulator->Clone()), 0.5 / 4);
    Wanted()--;
    Exchange({2, 4}, {1, 1});
    EXPECT_EQ(Measure(*simulator), 1.5 / 4) << "The second one had no way at its start";

    Board().SetBlockModel({1, 4, 0}, &Board().GetBlockDefinition(NameId("Egg"))->CreateModel(0, Board()));
    EXPECT_EQ(Measure(*simulator), 1.5 / 4) << "A new one has come no way";
    Exchange({1, 4}, {1, 3});
    // One egg is collected, the first is halfway and the new one has gone one step of four: 1 +
    // 0.5 + 0.25.
    EXPECT_EQ(Measure(*simulator), 1.75 / 4);
}

TEST_F(ProgressTest, NothingToCollectIsNoProgress) {
    // A total of zero must not end in a division, since 0 / 0 is not a number and would not equal
    // 0.
    AddGoal('e', 0);
    for (const char *mode : {"Ingredient", "default"}) {
        init.gameMode = mode;
        Begin({"e", "R"}, {".", "u"});
        EXPECT_EQ(Measure(*simulator), 0) << mode;
    }
}

TEST_F(ProgressTest, TheGreedyPlayerMatchesBelowTheEgg) {
    AddMatching();
    AddGoal('e', 1);
    // Both halves offer a match in the row at height 1, RRR on the left and GGG on the right. Only
    // the egg's side tells them apart.
    for (const auto &[top, x] : {std::pair("ePO#YOP", 2), {"YPO#eOP", 6}}) {
        Begin({top, "OYR#PYG", "RRB#GGB", "BGY#BRY"}, {".......", ".......", ".......", "uuu.uuu"});
        EXPECT_EQ(CellOfGreedyMove(), Vector2Int(x, 1)) << top;
    }
}

// Settings of a mechanic whose progress is the number of removed pieces of this colour.
struct ColourRollSettings : MechanicSettings {
    int32_t colour = 0;
};
struct ColourRoll : MechanicOf<ColourRollSettings> {
    using MechanicOf::MechanicOf;
    bool Apply(Queue &) override { return false; }
    int32_t TotalProgressIndex() const override { return 9; }
    int32_t CurrentProgressIndex() const override {
        // Each remaining piece of the colour adds 1, so clearing three of three raises the
        // progress from 6 to 9.
        int32_t left = 0;
        Board().ForEachBlock([&](const BlockModel &block) {
            left += block.name == NameId("Piece") && block.VariantIndex() == settings.colour;
        });
        return 9 - left;
    }
};

TEST_F(ProgressTest, TheGreedyPlayerShortensWhatAMechanicMeasures) {
    AddMatching();
    int32_t &colour = AddMechanic<ColourRoll>("Roll").colour;
    for (const auto &[measured, x] : {std::pair(0, 2), {1, 6}}) {
        // The colour goes into the settings before Begin makes the simulator. Colour 0 favours the
        // left match, and colour 1 the right one.
        colour = measured;
        Begin({"OYR#PYG", "RRB#GGB"}, {".......", "......."});
        EXPECT_EQ(CellOfGreedyMove(), Vector2Int(x, 0));
    }
}

}

}
