#include "SecondEngine/TestBoard.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "SecondEngine/Core/Clock.h"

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
    std::vector<Vector3Int> broken;
    board.OnBlockBreakPassOut.Add([&](const Block &block) { broken.push_back(block.Cell()); });
    EXPECT_TRUE(board.TryBreakAt({1, 0}));
    EXPECT_THAT(broken, testing::ElementsAre(Vector3Int(1, 0)));
}

}
