/*
 * Plays the game end to end by touch, from the title screen to a lost level, and checks it against
 * a second board that runs the same rules with nothing shown. The fixture loads the scene and
 * clicks through to the first level; after that the tests reach the game through the service
 * container and mostly act by dragging from cell to cell. The input state sets the pace: a move
 * can be made while it is SWAP, so the helpers step frames until it comes back to that.
 */
#include "Game/Levels/LevelFlow.h"
#include "MatchGame/Levels/LevelPlayer.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

#include <filesystem>

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;

namespace {

// The whole game from its start, with the first level on the screen.
struct LevelPlayTest : StageTest {
    // The old folder has to go and the root has to be set before the scene loads, so that nothing
    // saved by an earlier run is picked up. Although data is declared last, it is ready here,
    // since members are initialised before the body runs.
    LevelPlayTest() {
        std::filesystem::remove_all(data);
        Folders::SetRoot(data);
        Stage::Current().SetSceneOrder({"Start"});
        Stage::Current().LoadScene(0);
        Step(60);
        SceneObject::Find("TitleScreen(Clone)/Play")->GetComponent<Button>()->Click();
        StepUntilReady();
    }
    ~LevelPlayTest() override {
        Stage::Current().Quit();
        std::filesystem::remove_all(data);
    }

    LevelManager &Levels() { return static_cast<LevelManager &>(*Services::Container().Resolve<ILevelManager>()); }
    BoardController &Board() { return *Levels().GetBoardController()->CurrentBoard(); }
    int32_t State() { return Services::Container().Resolve<InputControllerService>()->InputController().InputState(); }
    // Stops at the first frame that accepts a swap and gives up after 1800. A failed ASSERT leaves
    // only this helper, so the calling test would run on.
    void StepUntilReady() {
        for (int frame = 0; frame < 1800 && State() != MatchGame::InputState::SWAP; ++frame)
            Step();
        ASSERT_EQ(State(), MatchGame::InputState::SWAP);
    }
    Vector2 PointOf(const Vector2Int &cell) {
        return Camera::Main()->WorldToScreenPoint(Board().View().GetWorldPosition({cell, 0})).XY();
    }
    // Each phase gets a frame of its own, so that the game meets them one after another.
    void Drag(const Vector2 &from, const Vector2 &to) {
        Hostside::Input::PostTouch(TouchPhase::Began, from);
        Step();
        Hostside::Input::PostTouch(TouchPhase::Moved, to);
        Step();
        Hostside::Input::PostTouch(TouchPhase::Ended, to);
        Step();
    }
    // The rules of the shown board only choose the move. It is made by a drag, so that the way
    // from touch to swap is tested too. The fixed seed makes the choice repeatable.
    void MakeMove() {
        const auto move = LevelPlayer(LevelPlayer::Random, 1).ChooseMove(Board().GetSimulator());
        ASSERT_TRUE(move);
        Drag(PointOf((*move)[0]), PointOf((*move)[1]));
    }

    const std::filesystem::path data = std::filesystem::path(testing::TempDir()) / "TarrowbyLevelPlay";
};

TEST_F(LevelPlayTest, ADragSwapsAndTheLastMoveEndsTheLevel) {
    const int32_t moves = Levels().Moves().GetValue();
    EXPECT_EQ(moves, Levels().Definition().MoveCount());
    const Vector2 corner = PointOf({0, 0});
    Drag(corner, corner + Vector2(19, 0));
    EXPECT_EQ(State(), MatchGame::InputState::SWAP) << "Too short for a swap";

    MakeMove();
    EXPECT_EQ(State(), MatchGame::InputState::RESOLVING);
    StepUntilReady();
    EXPECT_EQ(Levels().Moves().GetValue(), moves - 1);
    EXPECT_GT(Levels().Score().GetValue(), 0);

    // With one move left, the next swap ends the level without the whole level being played.
    Levels().Moves().SetValue(1);
    MakeMove();
    // StepUntilReady can't do this waiting: after a loss the input is DISABLED, so it would run
    // through all its frames and fail.
    for (int frame = 0; frame < 1800 && Stage::Current().FindComponents<LevelEndCard>().empty(); ++frame)
        Step();
    ASSERT_EQ(Levels().LevelStatus(), LevelState::LOST);
    EXPECT_EQ(State(), MatchGame::InputState::DISABLED);
    Levels().View()->EndCard().GetComponentInChildren<Button>()->Click();
    StepUntilReady();
    EXPECT_EQ(Levels().Moves().GetValue(), moves) << "The same level again";
}

// Every block in its cell, and what the next turn will draw.
std::string Describe(const BoardModel &board) {
    std::string text;
    board.ForEachBlock([&](const BlockModel &block) {
        text += CellText(block.cubeKey) + block.name.Text();
        for (const Variant &variant : block.variants)
            text += std::to_string(variant.index) + "/" + std::to_string(variant.hp) + " ";
    });
    // The state of the random generator is part of the text, so two boards with equal blocks still
    // differ if one of them has drawn more numbers than the other.
    for (uint32_t word : board.random.State())
        text += std::to_string(word) + " ";
    return text;
}

TEST_F(LevelPlayTest, WhatIsShownIsWhatTheRulesPlayAlone) {
    for (const int32_t number : {3, 9, 20}) {
        Levels().UnloadLevel();
        // Shown and unseen board must start from the same seed, so it is set before Play and given
        // to init below as well.
        Levels().currentLevelSeed = number;
        Services::Container().Resolve<LevelFlow>()->Play(number);
        StepUntilReady();

        BoardInit init;
        init.seed = number;
        init.moveCount = Levels().Definition().MoveCount();
        LevelSimulator alone(Levels().Definition(), init);
        Simulator &board = *alone.CurrentBoard()->simulator;
        int32_t score = 0;
        board.onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });
        // The entrance is resolved once by hand and then switched off again, before the first turn
        // is compared.
        board.InjectInput<GameEntranceInput>("Test", true);
        board.Resolve("Test", &board.CountingQueue());
        board.InjectInput<GameEntranceInput>("Test", false);

        LevelPlayer player(LevelPlayer::Random, number);
        for (int turn = 0; turn < 6; ++turn) {
            // Compared before each of the six turns. What the sixth one leads to is checked only
            // by the score and the move count after the loop.
            ASSERT_EQ(Describe(Board().Board()), Describe(board.Board())) << "level " << number << " turn " << turn;
            const auto move = player.ChooseMove(board);
            ASSERT_TRUE(move);
            LevelPlayer::Make(*move, board);
            board.Resolve("Test", &board.CountingQueue());
            Drag(PointOf((*move)[0]), PointOf((*move)[1]));
            StepUntilReady();
        }
        EXPECT_EQ(Levels().Score().GetValue(), score);
        EXPECT_EQ(Levels().Moves().GetValue(), board.CurrentMoveCount());
    }
}

TEST_F(LevelPlayTest, MovesAreAddedAtOnceOrCountedUp) {
    int signals = 0;
    Services::Event()->AddEventHandler<LastFiveMovesTriggered>([&] { ++signals; });
    GameMoves &moves = Levels().Moves();
    moves.SetValue(20);
    AddMoves gift;
    gift.Value = 3;
    Services::Event()->Dispatch(gift);
    EXPECT_EQ(moves.GetValue(), 23);

    // In this context the gift is counted up over some frames. Two gifts of 3 are under way
    // together: 23 at first, then 23 + 3 + 3 = 29, so the second must not replace the first.
    gift.Context = AddMoves::AddMovesContext::CoinFlip;
    Services::Event()->Dispatch(gift);
    Services::Event()->Dispatch(gift);
    Step(2);
    EXPECT_EQ(moves.GetValue(), 23);
    Step(90);
    EXPECT_EQ(moves.GetValue(), 29) << "Both have counted";

    // The blink value is reached and a move used twice over, yet the signal may come only once.
    for (int time = 0; time < 2; ++time) {
        moves.SetValue(GameMoves::BLINK_AT_VALUE);
        moves.ConsumeMove();
    }
    EXPECT_EQ(signals, 1);
}

TEST_F(LevelPlayTest, TheBoardStaysInSightOnEveryScreen) {
    for (const Vector2Int size : {Vector2Int(1080, 1920), {1280, 720}, {800, 800}}) {
        Screen::SetSize(size);
        Step(2);
        // Cells count from 0, so the far corner is the grid size less one each way. With both
        // corner cells in sight, the cells between them are too.
        const Vector2Int last = Board().Board().GridSize() - Vector2Int(1, 1);
        for (const Vector2 point : {PointOf({0, 0}), PointOf(last)}) {
            EXPECT_TRUE(point.x > 0 && point.x < size.x) << point.x;
            EXPECT_TRUE(point.y > 0 && point.y < size.y) << point.y;
        }
    }
}

}
