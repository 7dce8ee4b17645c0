#include "SecondEngine/TestBoard.h"

#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "SecondEngine/Core/Clock.h"

namespace PuzzleGame {

// The rules as designers list and wire them.
TEST_F(BoardTest, TheGamesOwnBoardFillsItselfAndComesToRest) {
    const SceneObject *model = ContentLoader::Current().Load<Template>("prototypes/Board")->Root();
    BoardSimulator &board = *Instantiate(model)->GetComponent<BoardSimulator>();
    Clock &clock = *board.GetComponent<Clock>();

    const auto trait = [](const std::string &name) {
        return ContentLoader::Current().Load<PuzzleGame::Trait>("prototypes/traits/" + name);
    };
    auto &kind = Make<BlockDefinition>("Pastry");
    kind.traits.SetValue(trait("Movable"), 1);
    const auto factory = std::make_shared<BlockFactory>();
    factory->blockCreator = &Make<RandomBlockCreator>("Random");
    factory->weightedList.members.push_back({&kind});
    auto &boardState = Make<BoardState>("State");
    boardState.defaultDestinations = ContentLoader::Current().Load<DirectionSet>("prototypes/Down");
    std::map<std::string, BoardState::Meaning> meanings;
    meanings["v"].spawner = factory;
    meanings["v"].cellTraits.SetValue(trait("SpawnerCell"), 1);
    boardState.Draw({{0, {"vvvv", "....", "....", "...."}}}, meanings);

    board.Initialize(0);
    boardState.DeserializeTo(board);
    board.FinalBoardSetup();
    clock.Reset();
    int frames = 0;
    do
        Step();
    while (board.IsBusy() && ++frames < 600);
    EXPECT_EQ(board.Blocks().Count(), 12);
    EXPECT_LT(frames, 60);
}

}
