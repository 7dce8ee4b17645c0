/*
 * Plays the delivered rules in a bare simulator, without views, and checks what a turn leaves
 * behind: pieces, moves, crates or broken blocks. Most tests load a board definition, change its
 * tiles, layers, goals or mechanics, and then create and finalize a new simulator, since the
 * fixture's first one was built before the change. Input is injected and takes effect in Resolve.
 * One test plays nothing, but walks through the content files and compares their lists.
 */
#include "Game/BoardPieces.h"
#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Mechanics/MechanicList.h"
#include "MatchGame/Mechanics/Turn/SuggestedInGameBooster.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <set>

using namespace MatchGame;

namespace {

// Holds a finalized simulator of the exact board from the start. Tests that need another board
// replace the simulator and must finalize the new one themselves.
struct RulesTest : StageTest {
    RulesTest() { simulator->Finalize(); }

    // The board's rows, with the letters of the four colours.
    std::string Rows() const {
        // The top row comes first, so the text reads like the board. Only variants 0 to 3 have a
        // letter here, so every block on the board must be one of the four colours.
        const BoardModel &board = simulator->Board();
        std::string rows;
        for (int y = board.Size().y - 1; y >= 0; y--) {
            for (int x = 0; x < board.Size().x; x++) {
                const BlockModel *block = board.GetBlockModel({x, y}, board.Definition().DefaultBoardDepth());
                rows += block ? "sblp"[block->VariantIndex()] : '.';
            }
            rows += '\n';
        }
        return rows;
    }

    Ref<BoardStateDefinition> definition = ContentLoader::Current().Load<BoardStateDefinition>("board/ExactBoard");
    // Stands after the definition because its initializer uses it. Members are destroyed in
    // reverse order, so the simulator also goes first.
    std::unique_ptr<Simulator> simulator = definition->CreateSimulator({});
};

// The rules as they are delivered, on a board where nothing is left to chance.
TEST_F(RulesTest, ATurnWithTwoCascades) {
    // Cells count from the bottom left, so on this board of three rows the swap joins the middle
    // and the top piece of the last column.
    simulator->InjectInput<SwapInput>("Test", DualVector2{{3, 1}, {3, 2}});
    EXPECT_TRUE(simulator->Resolve("Swap"));
    EXPECT_EQ(Rows(), "sbls\n"
                      "psbb\n"
                      "bllp\n");
    EXPECT_EQ(simulator->CascadesCount(), 2);
    EXPECT_EQ(simulator->CurrentMoveCount(), 19);
}

struct CountedMover : MechanicOf<> {
    using MechanicOf::MechanicOf;
    // Claims a change each time it runs. A list that repeated its movers for as long as they
    // report something would therefore push the count past 1.
    bool Apply(Queue &) override { return ++steps > 0; }
    int steps = 0;
};

TEST_F(RulesTest, MoversStepOnceForEachMove) {
    const auto mover = CreateAsset<MechanicDefinitionOf<CountedMover>>("Counted");
    const auto movers = ContentLoader::Current().Load<MechanicListDefinitionOf<MechanicList>>("board/Rules#Movers");
    movers->definitions.push_back(mover.get());
    simulator = definition->CreateSimulator({});
    simulator->Finalize();
    const int &steps = simulator->GetMechanic<CountedMover>()->steps;

    // Neither a resolve without input nor a refused swap is a move, so the movers must stay at
    // rest in both.
    simulator->Resolve("Nothing");
    simulator->InjectInput<SwapInput>("Test", DualVector2{{0, 0}, {1, 0}});
    simulator->Resolve("Refused");
    EXPECT_EQ(steps, 0);

    simulator->InjectInput<SwapInput>("Test", DualVector2{{3, 1}, {3, 2}});
    simulator->Resolve("Swap");
    EXPECT_EQ(steps, 1);
    // The simulator belongs to the fixture and would outlive the mover, which is local to this
    // test, so it has to go now.
    simulator.reset();
}

TEST_F(RulesTest, PiecesAtIntervalsFallAfterEverySoManyMoves) {
    ContentLoader &content = ContentLoader::Current();
    const auto level = content.Load<BoardStateDefinition>("levels/001#board");
    const auto cookies =
        content.Load<BlockModelFactoryDefinitionOf<IntervalBlockModelFactory>>("pexlar/templates/spawners/Interval");
    // Equal bounds leave no choice of interval, so the turns at which cookies fall can be
    // foretold.
    cookies->prototype.blocks = {{.intervalMin = 2, .intervalMax = 2}};
    cookies->prototype.blocks[0].block.blockDefinition = content.Load<BlockDefinition>("board/blocks/cookie/Cookie");
    cookies->prototype.blocks[0].block.variants = {{.variantIndex = 0}};
    // The tile `i`, from which cookies fall, stands only at the top of the last column.
    level->boardModel.tiles["i"].spawnerFactory = cookies;
    // The tiles get as many rows as the layer of pieces has. The top row is overwritten
    // afterwards, because assign replaces all of them.
    level->boardModel.tileRows.assign(level->boardModel.layers[1].size(), ".......__.");
    level->boardModel.tileRows[0] = "vvvvvvv__i";
    simulator = level->CreateSimulator({});
    simulator->Finalize();

    SimplePlayer player(SimplePlayer::Random, 1);
    // With an interval of 2, cookies fall in turns 1, 3 and 5, and the count on the board stays
    // the same in between.
    for (const size_t fallen : {1, 1, 2, 2, 3}) {
        SimplePlayer::Make(*player.ChooseMove(*simulator), *simulator);
        simulator->Resolve("Test");
        EXPECT_EQ(simulator->Board().GetBlocksWithName(NameId("Cookie")).size(), fallen);
    }
}

TEST_F(RulesTest, NewPiecesGoOffAtATapAndRainbowsOpenWhatAsksForAMatch) {
    ContentLoader &content = ContentLoader::Current();
    const auto level = content.Load<BoardStateDefinition>("levels/001#board");
    const auto newPieces = content.Load<DataAsset>("board/ShapeSets#NewPieces");
    level->boardModel.tileRows = {"vvvv"};
    // Builds a new board for each call and returns the moves spent and the crates left. As it
    // reads the level anew, the same call gives another result once a definition has been added
    // below.
    const auto movesAndCratesAfter = [&](const DualVector2 &swap, const std::vector<std::string> &pieces) {
        level->boardModel.layers = {{}, pieces};
        simulator = level->CreateSimulator({});
        simulator->Finalize();
        const int32_t moves = simulator->CurrentMoveCount();
        simulator->InjectInput<SwapInput>("Test", swap);
        simulator->Resolve("Test");
        return std::pair(moves - simulator->CurrentMoveCount(),
                         simulator->Board().GetBlocksWithName(NameId("Crate")).size());
    };
    // A tap is a swap whose two cells are the same.
    const auto tapOnBomb = [&] { return movesAndCratesAfter({{1, 0}, {1, 0}}, {"sbsb", "lplp", "bsbs", "po1l"}); };
    // The crate lies beside one of the pieces that the rainbow clears.
    const auto rainbow = [&] { return movesAndCratesAfter({{0, 0}, {1, 0}}, {"sbs1", "lblp", "bsbs", "pOsl"}); };
    EXPECT_EQ(tapOnBomb(), std::pair(0, size_t(1)));
    EXPECT_EQ(rainbow(), std::pair(1, size_t(1)));
    level->definitions.push_back(newPieces);
    EXPECT_EQ(tapOnBomb(), std::pair(1, size_t(0)));
    EXPECT_EQ(rainbow(), std::pair(1, size_t(0)));
}

// BrokenIn swaps the first two pieces of a row, and returns what breaks, sorted. Nothing falls into the row.
struct SuperRainbowRulesTest : RulesTest {
    std::string BrokenIn(const std::string &row) {
        const auto level = ContentLoader::Current().Load<BoardStateDefinition>("levels/001#board");
        // Without tiles there is nothing for new pieces to fall from, so the result holds no
        // breaks of later arrivals.
        level->boardModel.tileRows = {};
        level->boardModel.layers = {{}, {row}};
        simulator = level->CreateSimulator({});
        simulator->Finalize();
        std::string broken;
        simulator->onBreakBlock.Add([&](BreakContext &context, uint32_t, Queue &) {
            const BlockModel &block = *context.target;
            // Coloured pieces are noted by their small colour letter, and other blocks by the
            // capital that starts their name. Capitals sort first, so a rainbow and two
            // strawberries give "Rss".
            broken += block.name == NameId("Piece") ? "sblp"[block.VariantIndex()] : std::string(block.name.Text())[0];
        });
        simulator->InjectInput<SwapInput>("Test", DualVector2{{0, 0}, {1, 0}});
        simulator->Resolve("Test");
        std::ranges::sort(broken);
        return broken;
    }
};

TEST_F(SuperRainbowRulesTest, TakesASecondColourButNotTheRarest) {
    using testing::AnyOf;
    EXPECT_EQ(BrokenIn("Osblsblp"), "Rss");
    // The row holds two each of s, b and l, but a single p. The swapped s must go, together with b
    // or l; either is right, but never p.
    EXPECT_THAT(BrokenIn("Ksblsblp"), AnyOf("Sbbss", "Sllss"));
    // If a super rainbow is swapped with another one or with a plain rainbow, both break.
    EXPECT_EQ(BrokenIn("KK"), "SS");
    EXPECT_EQ(BrokenIn("KO"), "RS");
}

// Fails if a list names a rainbow, but not the super rainbow in the same role. Only "#BecomeRainbow" may do so.
static void ExpectTwins(const Value &value, const std::string &file) {
    const auto isRainbow = [](const Value &each) {
        return each.IsText() && each.AsText() == "board/blocks/rainbow/Rainbow";
    };
    // A skipped key takes its whole subtree with it, so nothing below "#BecomeRainbow" is looked
    // at.
    if (value.IsDictionary()) {
        for (const auto &[key, member] : value.AsDictionary()) {
            if (key != "#BecomeRainbow")
                ExpectTwins(member, file);
        }
    }
    if (!value.IsList())
        return;
    // The elements are gathered as text before any is checked, so a twin may stand before or after
    // its rainbow.
    std::set<std::string> elements;
    for (const Value &element : value.AsList())
        elements.insert(Json::Stringify(element));
    for (const Value &element : value.AsList()) {
        ExpectTwins(element, file);
        bool needsTwin = isRainbow(element);
        // An entry may also name the rainbow in one of its own members. Entries with a
        // "shapeModel" are exempt from this, though their nested lists are still searched.
        if (element.IsDictionary() && !element.AsDictionary().Has("shapeModel")) {
            for (const auto &[key, member] : element.AsDictionary())
                needsTwin = needsTwin || isRainbow(member);
        }
        // Turns "board/blocks/rainbow/Rainbow" into "board/blocks/super-rainbow/SuperRainbow". The
        // rest of the entry stays as it is, so the twin must agree in all its other members.
        const std::string twin =
            Replace(Replace(Json::Stringify(element), "/Rainbow", "/SuperRainbow"), "/rainbow/", "/super-rainbow/");
        EXPECT_TRUE(!needsTwin || elements.contains(twin)) << file << " lacks " << twin;
    }
}

TEST_F(SuperRainbowRulesTest, StandWhereverRainbowsDo) {
    for (const std::string folder : {"board", "help", "launch"}) {
        // The path is relative, so the tests have to run from the directory that holds "content".
        // The iterator throws if a folder does not exist.
        for (const auto &entry : std::filesystem::recursive_directory_iterator("content/" + folder)) {
            const std::string file = entry.path();
            // Each list of rainbows needs a counterpart for super rainbows. Only the list of goals serves both.
            if (Contains(file, "/rainbow/lists/"))
                EXPECT_TRUE(file.ends_with("/goals.json") ||
                            std::filesystem::exists(Replace(file, "/rainbow/", "/super-rainbow/")))
                    << file;
            else if (file.ends_with(".json"))
                ExpectTwins(Json::Parse(ReadFile(file)), file);
        }
    }
}

TEST_F(RulesTest, TheSpoonIsSuggestedOnlyWhereItCollectsTheLastGoal) {
    ContentLoader &content = ContentLoader::Current();
    const auto level = content.Load<BoardStateDefinition>("levels/001#board");
    // The pieces and covers of a case both land in the third row, so a "V" lies right over the
    // first piece. The plum is in reach when bare, but not under a box.
    const struct {
        std::string goal, legend, pieces, covers;
        bool isSuggested;
    } cases[] = {{"Plum", "Rolls", "u*****", "......", true},
                 {"Plum", "Rolls", "u*****", "V.....", false},
                 {"CakeBox", "Rolls", "******", "V.....", true},
                 {"CinnamonRoll", "Rolls", ">*****", "......", false},
                 {"FruitRoll", "FruitRolls", "M>>***", "......", false},
                 {"Mouse", "Mice", "S*****", "......", false}};
    level->boardModel.tileRows = {"vvvvvv"};
    StoredBlock &dentedBox = level->boardModel.blocks["V"];
    dentedBox.blockDefinition = content.Load<BlockDefinition>("board/blocks/cake-box/CakeBox");
    dentedBox.variants.emplace_back().hp = 1;
    for (const auto &[goal, legend, pieces, covers, isSuggested] : cases) {
        // The last case's legend has to go, or its definitions would still be on the level beside
        // the new ones.
        level->definitions.clear();
        for (const std::string &name : {"legends/" + legend, std::string("Legend"), std::string("seekers/Mice#Wishes")})
            level->definitions.push_back(content.Load<DataAsset>("board/" + name));
        level->boardModel.layers = {
            {}, {"******", "******", pieces, "******"}, {}, {}, {}, {}, {"......", "......", covers}};
        level->blockGoalSet.Goals().clear();
        // A single goal with a count of 1 makes this the last one, so the cases differ only in
        // whether the spoon can collect it.
        level->blockGoalSet.Goals().emplace_back(Tarrowby::GoalNamed(goal), 1);
        simulator = level->CreateSimulator({});
        simulator->Finalize();

        Queue &queue = simulator->RecordingQueue();
        // Called directly, without playing a turn, so the information is the last command in the
        // queue. If another command came last, the cast to a reference would throw and fail the
        // test.
        simulator->GetMechanic<SuggestedInGameBooster>()->OnResolveEnd(queue, true);
        const auto &info = dynamic_cast<const SuggestedInGameBoosterInfo &>(*queue.Commands().back());
        EXPECT_EQ(info.oneGoalLeft, isSuggested) << goal << " under " << covers;
    }
}

}
