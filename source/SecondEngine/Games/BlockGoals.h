#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/BoardState.h"

namespace Foundation {
class AssetLoader;
}

namespace PuzzleGame {

// Counts down how many blocks of one kind are still to be collected. Subclasses show it.
class BaseBlockGoalController : public Component, public IBlockGoal {
public:
    // Both events pass the new count, the second one also the sender.
    OrderedEvent<int32_t> onChanged;
    OrderedEvent<Ref<BaseBlockGoalController>, int32_t> changed;
    OrderedEvent<> onComplete;
    OrderedEvent<Block> onBlockMatch;

    bool MatchesDef(const Block &block) const override;
    virtual void Initialize(const Ref<BlockDefinition> &definition, const TraitFilter &filter,
                            const Ref<Sprite> &sprite, int32_t amount);
    virtual bool Matches(const Block &block) const;
    virtual void Examine(const Block &block, int32_t amount);
    // Reports the count if it has changed since the last call, so that the display follows: raises `changed` and
    // onChanged, and at 0 also onComplete.
    virtual void VisualRefresh();

    int32_t Count() const { return count; }
    void SetCount(int32_t newCount) { count = std::max(newCount, 0); }

    static void Describe(TypeDescription<BaseBlockGoalController> type);

private:
    Ref<BlockDefinition> blockDefinition;
    TraitFilter traitFilter;
    int32_t count = 0;
    int32_t lastSeenCount = 0;
};

namespace Match3 {
class BlockGoalSet;
}
class MoveCount;

// A board with moves and goals.
class Match3BoardState final : public BoardState {
public:
    struct Goal {
        Ref<BlockDefinition> blockDefinition;
        TraitFilter traitFilter;
        Ref<Sprite> sprite;
        int32_t amount = 0;

        static void Describe(TypeDescription<Goal> type);
    };

    int32_t moves = 0;

    const std::vector<Goal> &Goals() const { return goals; }
    // Reports mistakes that keep a player from winning, each with its file and line.
    void Check(AssetLoader &loader) const;
    using BoardState::DeserializeTo;
    void DeserializeTo(BoardSimulator &simulator) override;
    void DeserializeTo(Match3::BlockGoalSet &blockGoalSet) const;
    void DeserializeTo(MoveCount &counter) const;

    static void Describe(TypeDescription<Match3BoardState> type);

private:
    std::vector<Goal> goals;
};

class MoveCount final : public SimulatedComponent {
public:
    // Raised after a move of the player, and after any change; both with the moves that are left.
    OrderedEvent<int32_t> onMove, movesChanged;

    int32_t MovesRemaining() const { return movesRemaining; }
    void SetMovesRemaining(int32_t moves);
    void OnMove();
    // Raises no event, so the display only shows the added moves after the next change.
    void AddMoves(int32_t amount) { movesRemaining += amount; }

    static void Describe(TypeDescription<MoveCount> type);

private:
    int32_t movesRemaining = 0;
};

// Tells that the level is lost, once no move is left and the board has come to rest. Goals are not checked here.
class LossDetector final : public SimulatedComponent, public ITicker {
public:
    OrderedEvent<> lossDetected;

    // Notes whether moves are left, and allows lossDetected to be raised again.
    void OnMoved(int32_t remaining);
    void Tick(const PuzzleGame::Tick &tick) override;

    static void Describe(TypeDescription<LossDetector> type);

private:
    // How many ticks in a row must be quiet, since the effects of a move may begin only after a few ticks.
    static constexpr int32_t REST = 10;

    bool outOfMoves = false;
    bool invoked = false;
    int32_t quietTicks = 0;
};

}

namespace PuzzleGame::Match3 {

// The goals of a level. It is won when all are reached.
class BlockGoalSet final : public SimulatedComponent {
public:
    using Goal = Match3BoardState::Goal;

    OrderedEvent<> goalsComplete;
    OrderedEvent<std::vector<Goal>> initialSetup;

    // Gives each goal a controller, and hides the remaining controllers.
    void InitialSetup(const std::vector<Goal> &goals);
    // Both count the block for the goals that ask for it. But OnBreak ignores some kinds of blocks, and others until
    // they have no hit points left.
    void OnBreak(const Block &block);
    void Examine(const Block &block);
    void OnGoalComplete();
    // How many blocks are still to be collected for all goals together.
    int32_t GetGoalsCurrentTotalCount() const;

    static void Describe(TypeDescription<BlockGoalSet> type);

private:
    std::vector<Ref<BaseBlockGoalController>> goalControllers;
    // Kinds that never count, and those that count only with their last hit point.
    std::vector<Ref<BlockDefinition>> skippedBlockDefinitions, requireFullyBrokenBlockDefinitions;
    Ref<Trait> hitPointTrait;
    int32_t goalsRemaining = 0;
};

}
