#pragma once

#include "LevelEditor/MoveAI/MoveAI.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"
#include "LevelEditor/Soak/SoakGameStats.h"
#include "MatchGame/Levels/BlindGame.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"
#include "MatchGame/Presentation/IBoardController.h"

namespace LevelEditor {

// Makes moves in the level that the game shows, as a player would. While such an object exists, swaps by the player are
// ignored.
class LiveMoves final : public Target {
public:
    using Outcome = MatchGame::IGameCompanion::Outcome;

    LiveMoves(MatchGame::IBoardController &level, const MoveAISettings &settings,
              const MatchGame::AvailableBoardMovesHelperDefinition &finder);
    ~LiveMoves() override;

    MoveAI &AI() const { return *moveAI; }
    MatchGame::Simulator &BoardSimulator() const;
    // Whether the board waits for a swap, and nothing covers it.
    bool MayMove() const;
    // The kind of input that the board accepts at the moment: an InputState.
    static int32_t CurrentInput();
    // Whether a power controls the board, for instance while it waits for its target.
    static bool IsPowerActive();

    // Closes a hint, which would otherwise cover the board until somebody taps.
    static void CloseHint();

    // If the level has switched to another board, sets up the AI for it with this seed, and returns true.
    bool SetupForBoard(int32_t seed);
    // Finds the possible moves, and returns how many there are.
    size_t FindMoves();
    std::vector<MoveAI::MoveQualityInfo> GetMoveDebugInfo(MoveAI::LevelProgressInfo &progressInfo);
    // Searches for the best move over several frames. Nobody else can use the board until then.
    Routine GetBestMove(MoveAI::LevelProgressInfo &progressInfo);
    // The move that GetBestMove has found; nullopt if there is none.
    const std::optional<DualVector2> &BestMove() const { return bestMove; }
    // Plays a turn, and waits until it has been shown. hasChanged tells whether the turn has changed the board. If swap
    // is nullopt, the turn begins with another input, which the caller has set.
    Routine Resolve(std::string_view context, std::optional<DualVector2> swap, bool &hasChanged);

    // Calls the hook with the player, and waits for the routine that it returns.
    static Routine ExecuteAsRoutine(PexlarFuncRPC PexlarConfigSoakTester::RPCs::*hook, Value player);
    // Lets the game use a power that is ready, and sets `name` to that power. The statistics count it; they may be
    // null.
    static Outcome TryPower(SoakGameStats *gameStats, std::string &name);

private:
    MatchGame::IBoardController &level;
    const std::unique_ptr<MoveAI> moveAI;
    const std::unique_ptr<MatchGame::IMovesHelper> availableBoardMovesHelper;
    // Whether the player could swap before; the destructor restores this. In the workbench he never can, since its
    // tools make the moves.
    const bool hadSwaps;
    std::vector<MoveAI::Move> possibleMoves;
    const MatchGame::BoardController *board = nullptr;
    bool isSearching = false;
    std::optional<DualVector2> bestMove;
};

}
