/*
 * Plays whole games on the board prototype from the game's content, with the rules that come with
 * it. The first test reads a drawn board from JSON and steps it until it rests. The other two
 * share a fixture whose legend turns letters into loaded definitions: Play draws rows with it,
 * loads them into the board and runs the first tick, and Rest ticks on until the board isn't busy.
 * Initialize, DeserializeTo and FinalBoardSetup come in this order wherever a board is filled.
 */
#include "SecondEngine/TestBoard.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "SecondEngine/Breaking/MorphMechanic.h"
#include "SecondEngine/Core/Clock.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace PuzzleGame {

// Takes the rules from the game's content, and draws the board as designers do.
TEST_F(BoardTest, TheGamesOwnBoardFillsItselfAndComesToRest) {
    ContentLoader &loader = ContentLoader::Current();
    loader.Mount("drawn", {{"Board.json", R"({
        "type": "PuzzleGame.BoardState",
        "defaultDestinations": "prototypes/Down",
        "pictures": [{"rows": ["vvvv", "....", ".R R", "...."]}],
        "legend": {
            "v": {
                "cellTraits": {"prototypes/traits/SpawnerCell": 1},
                "spawner": {"blockCreator": "#random", "weightedList": {"members": [
                    {"definition": "prototypes/blocks/Piece", "traitValues": [{"trait": "prototypes/traits/Color", "value": 0}]},
                    {"definition": "prototypes/blocks/Piece", "traitValues": [{"trait": "prototypes/traits/Color", "value": 1}]},
                    {"definition": "prototypes/blocks/Piece", "traitValues": [{"trait": "prototypes/traits/Color", "value": 3}]}
                ]}}
            },
            "R": {"block": "prototypes/blocks/Piece", "traits": {"prototypes/traits/Color": 2}}
        },
        "#random": {"type": "RandomBlockCreator"}
    })"}});
    const Ref<BoardState> drawn = loader.Load<BoardState>("drawn/Board");
    BoardSimulator &board =
        *Instantiate(loader.Load<Template>("prototypes/Board")->Root())->GetComponent<BoardSimulator>();

    board.Initialize(0);
    drawn->DeserializeTo(board);
    board.FinalBoardSetup();
    board.GetComponent<Clock>()->Reset();
    // The count goes up only while the board stays busy, and the limit of 600 ends the loop if the
    // board never rests.
    int frames = 0;
    do
        Step();
    while (board.IsBusy() && ++frames < 600);
    // Three lower rows of four cells, less the hole between the two R, make 11 blocks; the spawner
    // row holds none.
    EXPECT_EQ(board.Blocks().Count(), 11);
    EXPECT_LT(frames, 60);
    EXPECT_EQ(board.GetIBlockGoalList().size(), 5);
    std::vector<Vector3Int> broken;
    // Registered only now, so that breaks during the filling don't end up in the list.
    board.OnBlockBreakPassOut.Add([&](const Block &block) { broken.push_back(block.Cell()); });
    EXPECT_TRUE(board.TryBreakAt({1, 0}));
    EXPECT_THAT(broken, testing::ElementsAre(Vector3Int(1, 0)));
}

namespace {

// The game's own rules, with its pieces R, G, B and Y, specials and crates.
struct OwnRulesTest : BoardTest {
    OwnRulesTest() {
        legend.clear();
        legend["#"].block = &crate;
        legend["-"].block = Kind("LineHorizontal");
        legend["|"].block = Kind("LineVertical");
        legend["o"].block = Kind("Bomb");
        legend["*"].block = Kind("Rainbow");
        legend["-"].traits.SetValue(Trait("Color"), 0);
        legend["v"].cellTraits.SetValue(Trait("SpawnerCell"), 1);
        // The reference points at the shared factory and not into the legend, so adding letters in
        // the loop below doesn't disturb it.
        BlockFactory &factory = *(legend["v"].spawner = std::make_shared<BlockFactory>());
        factory.blockCreator = &Make<RandomBlockCreator>("Random");
        for (int32_t color = 0; color < 4; ++color) {
            const std::string letter(1, Colors[size_t(color)]);
            legend[letter].block = Kind("Piece");
            legend[letter].traits.SetValue(Trait("Color"), color);
            factory.weightedList.members.push_back(
                {.definition = Kind("Piece"), .traitValues = {{Trait("Color"), color}}});
        }
    }

    static Ref<BlockDefinition> Kind(const std::string &name) {
        return ContentLoader::Current().Load<BlockDefinition>("prototypes/blocks/" + name);
    }
    // The return type is qualified because inside this struct the function's own name hides the
    // type.
    static Ref<PuzzleGame::Trait> Trait(const std::string &name) {
        return ContentLoader::Current().Load<PuzzleGame::Trait>("prototypes/traits/" + name);
    }
    void Play(const std::vector<std::string> &rows) {
        drawn = CreateAsset<BoardState>("Drawn");
        drawn->defaultDestinations = directions.get();
        drawn->Draw({{0, rows}}, legend);
        board.Initialize(0);
        drawn->DeserializeTo(board);
        board.FinalBoardSetup();
        // TickBoard counts up before it ticks, so the first tick of each played board has number
        // 0.
        tick.tickNumber = -1;
        TickBoard();
    }
    void TickBoard() {
        ++tick.tickNumber;
        board.Tick(tick);
    }
    // Ticks at least once, so a swap just asked for gets a tick before the board is asked whether
    // it is busy. The limit is on the tick number since Play, not on the ticks of this call.
    void Rest() {
        do
            TickBoard();
        while (board.IsBusy() && tick.tickNumber < 100'000);
    }

    BlockDefinition &crate = Make<BlockDefinition>("Crate");
    // Members are initialised in the order of their declaration, before the constructor's body.
    // The match mechanic is looked up on the board, so it must stay below it.
    BoardSimulator &board = *Instantiate(ContentLoader::Current().Load<Template>("prototypes/Board")->Root())
                                 ->GetComponent<BoardSimulator>();
    MatchMechanic &match = *board.TryGetSimulatedComponent<MatchMechanic>();
    Owned<BoardState> drawn;
};

}

// The drawings have no spawner, so cleared cells stay empty. The effect is centred on the cell
// swapped to: in the second case that is (3, 2), and rows 1 to 3 and columns 2 to 4 go; in the
// third, two bombs clear columns 1 to 5 of all five rows. A rainbow swapped with R removes the R
// pieces and leaves crates and G, but with a line or a second rainbow the whole row goes.
TEST_F(OwnRulesTest, SpecialsWorkTogether) {
    const struct {
        std::vector<std::string> before;
        std::string after;
    } cases[]{
        {{"#####", "#-|##", "#####"}, "##.##\n.....\n##.##"},
        {{"######", "######", "##-o##", "######", "######"}, "##...#\n......\n......\n......\n##...#"},
        {{"######", "######", "##oo##", "######", "######"}, "#.....\n#.....\n#.....\n#.....\n#....."},
        {{"#*R#R#G"}, "#..#.#G"},
        {{"#*-#R#G"}, "......."},
        {{"#**#G##"}, "......."},
    };
    // Switches off the rules that would change the board to give the player a move.
    for (const char *rule : {"Rules/Finalize", "Rules/Shuffle"})
        board.GetTransform()->Find(rule)->Host()->SetActive(false);
    for (const auto &[before, after] : cases) {
        Play(before);
        // The swap goes from the first special in the middle row to its right neighbour. For
        // ##-o## in five rows that is (2, 2) to (3, 2).
        const int32_t y = int32_t(before.size()) / 2, x = int32_t(before[size_t(y)].find_first_of("-o*"));
        match.TrySwap({{x, y}, {x + 1, y}});
        Rest();
        std::string result;
        // Row 0 is the bottom one, so rows are written from the highest down to read like the
        // drawing; the last gets no line break.
        for (int32_t row = int32_t(before.size()); row-- > 0;) {
            for (int32_t column = 0; column < int32_t(before[0].size()); ++column)
                result += LetterOf(board.GetBlock({column, row}));
            result += row > 0 ? "\n" : "";
        }
        EXPECT_EQ(result, after) << before[size_t(y)];
    }
}

// Whatever the player does at whatever time, the board fills up again and nothing stays locked.
TEST_F(OwnRulesTest, ABoardOutlivesAWildPlayer) {
    // Crates give way to breaks beside them only in this test; in the cases above, the crate
    // between two cleared R cells stays.
    crate.traits.SetValue(Trait("BreakableByNeighbor"), 1);
    Play({"vvvvvvvv", "RGBYRGBY", "GRYBGRYB", "RG#oo#BY", "GRY-|RYB", "RGB*RGBY", "GR#BG#YB", "RGBYRGBY"});
    int32_t broken = 0;
    board.OnBlockBreakPassOut.Add([&](const Block &) { ++broken; });
    Norvex::Randomizer player;
    player.SetSeed(1);
    auto &morph = *board.TryGetSimulatedComponent<MorphMechanic>();
    for (int32_t move = 0; move < 1000; ++move) {
        Vector3Int cell(player.CreateInt(0, 8), player.CreateInt(0, 7));
        // Swaps two specials if there are any that make a combo.
        for (const Vector3Int &other : board.OccupiedCells()) {
            // The search doesn't stop at the first pair, so the last combo found replaces the
            // random cell.
            const Block block = board.GetBlock(other), next = board.GetBlock(other + Vector3Int(1, 0));
            if (next && match.IsCombo(block, next))
                cell = other;
        }
        // Every third move goes up instead of right, so a combo found to the right isn't swapped
        // on such a move.
        match.TrySwap({cell, cell + (move % 3 == 0 ? Vector3Int(0, 1) : Vector3Int(1, 0))});
        // Powers and boosters also change pieces that fall.
        if (const Block block = board.GetBlock(cell); move % 5 == 0 && block && block.Definition() == Kind("Piece"))
            morph.Morph(block, Kind("Bomb"), nullptr);
        // Five ticks don't wait for rest, so the next move may come while pieces still fall or
        // break. A thousand moves take 5000 ticks, far from the limit in Rest.
        for (int32_t i = 0; i < 5; ++i)
            TickBoard();
    }
    Rest();
    // Guards against a pass on a board where the moves did nothing.
    EXPECT_GT(broken, 500);
    EXPECT_EQ(board.Blocks().Count(), 7 * 8);
    for (const Vector3Int &cell : board.Cells()) {
        const Block block = board.GetBlock(cell);
        // Rows 0 to 6 must be full, and row 7, where the spawners are, empty.
        EXPECT_EQ(bool(block), cell.y < 7) << ToText(cell);
        EXPECT_FALSE(board.IsLocked(cell) || (block && board.IsLocked(block))) << ToText(cell);
    }
}

}
