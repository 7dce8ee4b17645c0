#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Game/Events/MoveEvents.h"
#include "SecondEngine/Core/Pauser.h"
#include "SecondEngine/Games/BlockGoals.h"
#include "SecondEngine/Matching/Match.h"
#include "SecondEngine/Presentation/BoardController.h"

#include <deque>

namespace MatchGame {
class BlockDetector;
class BlockGoalViewSet;
}

// Components that connect a board of the second engine to the level around it. They stand in the scene of the board,
// which wires them to its rules.
namespace Tarrowby {

class BoardStatsCollector;
class GameMoves;

// Updates the goals in the HUD. Pieces that count fly there.
class GoalsBridge final : public Component {
public:
    void InitialSetup(const std::vector<PuzzleGame::Match3BoardState::Goal> &newGoals);
    void OnGoalMatched(const PuzzleGame::Block &block);
    void OnChanged(const Ref<PuzzleGame::BaseBlockGoalController> &sender, int32_t count);

    static void Describe(TypeDescription<GoalsBridge> type);

protected:
    void OnCreated() override;

private:
    struct MatchedGoal {
        Vector3Int BlockCell;
        Ref<PuzzleGame::BlockDefinition> BlockDefinition;
    };

    int32_t IndexOf(const Ref<PuzzleGame::BaseBlockGoalController> &sender) const;
    void SetCounts(int32_t index, int32_t count) const;
    // Copies a goal's remaining count to the level's MatchGame board. Nobody plays on it, but other code reads its
    // goals.
    void TellIdleBoard(int32_t index, int32_t count) const;

    Ref<PuzzleGame::Reference::BoardController> boardController;
    // In the order of the HUD.
    std::vector<Ref<PuzzleGame::BaseBlockGoalController>> goals;
    // The offset from a block's cell to the start of its flight, and the position of the board itself.
    Vector3 dooberStartPositionOffset;
    Ref<Transform> boardViewTransform;

    std::vector<Ref<MatchGame::BlockGoalViewSet>> goalViewSets;
    std::vector<Ref<PuzzleGame::BlockDefinition>> goalBlocks;
    std::vector<Ref<PuzzleGame::BaseBlockGoalController>> knownGoals;
    std::deque<MatchedGoal> matchedGoals;
};

// Counts broken blocks, matches and combinations for the game, as the usual boards do.
class StatsBridge final : public Component {
public:
    void OnMatched(const PuzzleGame::Match &match) const;
    void OnCombo(const PuzzleGame::Block::Combo &combo) const;

    static void Describe(TypeDescription<StatsBridge> type);

protected:
    void OnCreated() override;

private:
    void OnHit(const PuzzleGame::Block &block) const;

    Ref<PuzzleGame::BoardSimulator> boardSimulator;
    Ref<PuzzleGame::Trait> hitPoints;
    // The trait that holds the index of the block's variant in MatchGame.
    Ref<PuzzleGame::Trait> variant;

    BoardStatsCollector *stats = nullptr;
};

// Keeps the game's counter of moves and the board's the same.
class MovesBridge final : public Component {
public:
    PuzzleGame::OrderedEvent<int32_t> movesAdded;
    PuzzleGame::OrderedEvent<> lose;

    // Called when a move of the player begins, and when it is over.
    void BeginMove();
    void ConsumeMove();
    void SetMoves(int32_t amount);

    static void Describe(TypeDescription<MovesBridge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { handlers.Remove(); }

private:
    void OnAddMoves(AddMoves &event);
    void OnLoseLevel() { lose.Invoke(); }

    void RestWithout(int32_t amount);

    Ref<PuzzleGame::Pauser> pauser;
    // The parts of the board that make moves. They are paused while no move is left to begin.
    PuzzleGame::Pauser::Objects toPause;
    int32_t begunMoves = 0;
    GameMoves *moves = nullptr;
    Norvex::BusHandlers handlers;
};

// Lets the board be touched while the level is in play and nothing lies over the board.
class InputBridge final : public Component {
public:
    static void Describe(TypeDescription<InputBridge> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override { handlers.Remove(); }

private:
    void OnUpdate() override;
    void OnMenuOpened() { isMenuOpen = true; }
    void OnMenuClosed() { isMenuOpen = false; }

    Ref<SceneObject> input;
    bool isMenuOpen = false;
    Norvex::BusHandlers handlers;
};

class LevelEndDispatcher final : public Component {
public:
    // Announces the win. Waits while a popup is open, because that would cover the celebration.
    void Win();
    // Announces the loss, unless a pet or a tool may still reach the last goal, or the menu is open.
    void Lose();

    static void Describe(TypeDescription<LevelEndDispatcher> type);

private:
    Routine WinInSight();

    Ref<PuzzleGame::LossDetector> lossDetector;
    bool wasHeldUp = false;
};

}
