#include "SecondEngine/TestBoard.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "SecondEngine/Core/Clock.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace PuzzleGame {

// The rules as designers list and wire them, and a board as they draw it.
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
    int frames = 0;
    do
        Step();
    while (board.IsBusy() && ++frames < 600);
    EXPECT_EQ(board.Blocks().Count(), 11);
    EXPECT_LT(frames, 60);
    EXPECT_EQ(board.GetIBlockGoalList().size(), 5);
    std::vector<Vector3Int> broken;
    board.OnBlockBreakPassOut.Add([&](const Block &block) { broken.push_back(block.Cell()); });
    EXPECT_TRUE(board.TryBreakAt({1, 0}));
    EXPECT_THAT(broken, testing::ElementsAre(Vector3Int(1, 0)));
}

// What swaps of specials do, on boards without refill.
TEST_F(BoardTest, SpecialsOfTheGamesOwnBoardWorkTogether) {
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
    ContentLoader &loader = ContentLoader::Current();
    BoardSimulator &board =
        *Instantiate(loader.Load<Template>("prototypes/Board")->Root())->GetComponent<BoardSimulator>();
    // They would look for moves.
    for (const char *rule : {"Rules/Finalize", "Rules/Shuffle"})
        board.GetTransform()->Find(rule)->Host()->SetActive(false);
    const auto kind = [&](const std::string &name) {
        return loader.Load<BlockDefinition>("prototypes/blocks/" + name);
    };
    const Ref<PuzzleGame::Trait> color = loader.Load<PuzzleGame::Trait>("prototypes/traits/Color");
    legend.clear();
    legend["#"].block = &Make<BlockDefinition>("Crate");
    legend["-"].block = kind("LineHorizontal");
    legend["|"].block = kind("LineVertical");
    legend["o"].block = kind("Bomb");
    legend["*"].block = kind("Rainbow");
    for (const char letter : {'R', 'G'}) {
        legend[{letter}].block = kind("Piece");
        legend[{letter}].traits.SetValue(color, letter == 'R' ? 0 : 1);
    }
    legend["-"].traits.SetValue(color, 0);

    for (const auto &[before, after] : cases) {
        const Owned<BoardState> drawn = CreateAsset<BoardState>("Drawn");
        drawn->defaultDestinations = directions.get();
        drawn->Draw({{0, before}}, legend);
        board.Initialize(0);
        drawn->DeserializeTo(board);
        board.FinalBoardSetup();
        const int32_t y = int32_t(before.size()) / 2, x = int32_t(before[size_t(y)].find_first_of("-o*"));
        board.TryGetSimulatedComponent<MatchMechanic>()->TrySwap({{x, y}, {x + 1, y}});
        tick.tickNumber = 0;
        do {
            ++tick.tickNumber;
            board.Tick(tick);
        } while (board.IsBusy() && tick.tickNumber < 1000);
        std::string result;
        for (size_t row = 0; row < before.size(); ++row) {
            result += row > 0 ? "\n" : "";
            for (size_t column = 0; column < before[row].size(); ++column)
                result += LetterOf(board.GetBlock({int32_t(column), int32_t(before.size() - 1 - row)}));
        }
        EXPECT_EQ(result, after) << before[before.size() / 2];
    }
}

}
