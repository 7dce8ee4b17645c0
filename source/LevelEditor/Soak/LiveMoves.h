#pragma once

#include "LevelEditor/MoveAI/MoveAI.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"
#include "LevelEditor/Soak/SoakGameStats.h"
#include "MatchGame/Levels/BlindGame.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"
#include "MatchGame/Presentation/IBoardController.h"

namespace LevelEditor {

// Makes moves on the level that the game shows, as a player's finger would. As long as there is one of these, the
// player's own swaps are not heard.
class LiveMoves final : public Target {
public:
    using Outcome = MatchGame::IGameCompanion::Outcome;

    LiveMoves(MatchGame::IBoardController &level, const MoveAISettings &settings,
              const MatchGame::AvailableBoardMovesHelperDefinition &finder);
    ~LiveMoves() override;

    MoveAI &AI() const { return *moveAI; }
    MatchGame::Simulator &BoardSimulator() const;
    // The board waits for a swap, and nothing lies over it.
    bool MayMove() const;
    // What the board takes at the moment: an InputState.
    static int32_t CurrentInput();
    // The board is a power's, which may wait for its target.
    static bool IsPowerActive();

    // It would lie over the board until somebody taps.
    static void CloseHint();

    // Once for each board, with a seed for the AI: whether the level has come to another board.
    bool SetupForBoard(int32_t seed);
    // How many moves there are.
    size_t FindMoves();
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo(MoveAI::LevelProgressInfo &progressInfo);
    // The search lasts over several frames, and nobody else can use the board meanwhile.
    Routine GetBestMove(MoveAI::LevelProgressInfo &progressInfo);
    // What that has found; none where there is no move.
    const std::optional<DualVector2> &BestMove() const { return bestMove; }
    // A turn, until it has been shown: whether it has changed the board. Without a swap, somebody has set another
    // input.
    Routine Resolve(std::string_view context, std::optional<DualVector2> swap, bool &hasChanged);

    // Waits for the routine that a hook gives for the player.
    static Routine ExecuteAsRoutine(PexlarFuncRPC PexlarConfigSoakTester::RPCs::*hook, Value player);
    // Lets the game use a power that is ready. The statistics count it, if there are any.
    static Outcome TryPower(SoakGameStats *gameStats, std::string &name);

private:
    MatchGame::IBoardController &level;
    const std::unique_ptr<MoveAI> moveAI;
    const std::unique_ptr<MatchGame::IMovesHelper> availableBoardMovesHelper;
    // In the workbench's game, nobody swaps by hand.
    const bool hadSwaps;
    std::vector<MoveAI::Move> possibleMoves;
    const MatchGame::BoardController *board = nullptr;
    bool isSearching = false;
    std::optional<DualVector2> bestMove;
};

}
