#pragma once

#include "Foundation/Random.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/Directions.h"

namespace PuzzleGame {

class AgentComponent;
class MatchMechanic;

// Plays a board by itself: every now and then each of its strategies may make one move. The moves are wired to the same
// rules as a player's touches. An agent has random numbers of its own, so it doesn't change those of the board.
class Agent final : public Component {
public:
    // Each strategy that is active makes a move.
    void MakeMove() { MakeMove(*simulator); }
    void MakeMove(BoardSimulator &board);

    // The cells of the layer that is played.
    const std::vector<Vector3Int> &Cells() const { return cells; }
    Vector3Int RandomCell();
    // The index of the cell that RandomCell returned last.
    size_t RandomCellIndex() const { return randomCellIndex; }
    RandomGenerator &Random() { return random; }

    static void Describe(TypeDescription<Agent> type);

protected:
    void OnEnabled() override;

private:
    void OnUpdate() override;

    // In seconds.
    float moveInterval = 0.3f;
    float moveRandomRange = 0.1f;
    Ref<BoardSimulator> simulator;
    std::vector<Ref<AgentComponent>> agentComponents;
    Ref<Trait> depth;

    std::vector<Vector3Int> cells;
    float nextMoveTime = 0;
    size_t randomCellIndex = 0;
    RandomGenerator random;
};

// A strategy of an agent.
class AgentComponent : public Component {
public:
    // Makes a move if it can. Returns whether it did.
    virtual bool NextMove() { return false; }

    static void Describe(TypeDescription<AgentComponent> type);

protected:
    PuzzleGame::Agent &Agent() const { return *agent; }
    BoardSimulator &Simulator() const { return *simulator; }
    // Pairs the cell with a random neighbour; with checkMatch only if swapping them would be a valid move.
    bool TryGetRandomPair(const Vector3Int &randomCell, const Ref<MatchMechanic> &match, bool checkMatch,
                          DualVector3Int &pair) const;

    static constexpr Vector3Int neighbors[]{{0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}};

private:
    friend PuzzleGame::Agent;

    Ref<PuzzleGame::Agent> agent;
    Ref<BoardSimulator> simulator;
};

// Swaps any two neighbours; a smart strategy only swaps them where that brings a match.
class AgentSwapToMatch final : public AgentComponent {
public:
    OrderedEvent<DualVector3Int> onSwapToMatch;

    bool NextMove() override;

    static void Describe(TypeDescription<AgentSwapToMatch> type);

private:
    bool smartSwapToMatch = false;
    Ref<MatchMechanic> match;
};

// Swaps two specials that do something together, wherever there are any.
class AgentComboMaker final : public AgentComponent {
public:
    OrderedEvent<DualVector3Int> onSwapToMatch;

    bool NextMove() override;

    static void Describe(TypeDescription<AgentComboMaker> type);

private:
    bool TryGetComboPair(const Vector3Int &cell);

    Ref<MatchMechanic> match;
    DualVector3Int pair;
};

// Taps random cells, for blocks that break by a tap. With tryMakeShuffle it only taps cells where a swap would be a
// valid move.
class AgentTapToBreak final : public AgentComponent {
public:
    OrderedEvent<Vector3Int> setNextMove;

    bool NextMove() override;

    static void Describe(TypeDescription<AgentTapToBreak> type);

private:
    bool tryMakeShuffle = false;
    Ref<MatchMechanic> match;
};

class AgentTapToCollapse final : public AgentComponent {
public:
    OrderedEvent<Vector3Int> setNextMove;

    bool NextMove() override;

    static void Describe(TypeDescription<AgentTapToCollapse> type);
};

// Taps random cells as the corners of triangles. A smart strategy keeps to one colour for several tries before it
// chooses anew.
class AgentTapToTriangle final : public AgentComponent {
public:
    OrderedEvent<Vector3Int> setNextMove;

    bool NextMove() override;
    void OnClearCache();

    static void Describe(TypeDescription<AgentTapToTriangle> type);

private:
    static constexpr int32_t noColor = -1;

    Ref<Trait> colorTrait;
    bool smartTapToTriangle = false;
    int32_t minTry = 0, maxTry = 0;
    int32_t cachedTriangleColorTraitValue = noColor;
    int32_t tries = 0, tryLimit = 0;
};

// Draws lines through blocks of one colour. Each move adds a step, or ends the line if there is nowhere left to go.
class AgentDragToLine final : public AgentComponent {
public:
    OrderedEvent<DualVector3Int> onDragToLine;
    OrderedEvent<bool> onDragToLineEnd;

    bool NextMove() override;
    void OnClearCache();

    static void Describe(TypeDescription<AgentDragToLine> type);

private:
    bool GetNextLineDrag(const Vector3Int &randomCell, DualVector3Int &drag);

    Ref<Trait> colorTrait;
    int32_t cachedLineColorTraitValue = -1;
    std::optional<DualVector3Int> cachedPreviousDrag;
    std::vector<Vector3Int> cachedLineCells;
};

}
