/*
 * Plays a board on a timer: when a pause is over, the active strategies take their turns in list
 * order. A strategy picks cells with the agent's shared cell list and random numbers, then raises
 * an event with its choice; the board isn't changed here directly. OnEnabled has to run before the
 * first move, because it gives the strategies their agent and simulator. The triangle and line
 * strategies also remember a colour between moves, until their cache is cleared.
 */
#include "SecondEngine/Workshop/Agent.h"

#include "Foundation/Describe.h"
#include "Foundation/Time.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void Agent::Describe(TypeDescription<Agent> type) {
    type.Base<Component>()
        .Fields<&Agent::moveInterval, &Agent::moveRandomRange, &Agent::simulator, &Agent::agentComponents,
                &Agent::depth>();
}
DESCRIBED_TYPE(Agent, "PuzzleGame.Agent")
void AgentComponent::Describe(TypeDescription<AgentComponent> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(AgentComponent, "PuzzleGame.AgentComponent")
void AgentSwapToMatch::Describe(TypeDescription<AgentSwapToMatch> type) {
    type.Base<AgentComponent>()
        .Fields<&AgentSwapToMatch::smartSwapToMatch, &AgentSwapToMatch::match, &AgentSwapToMatch::onSwapToMatch>();
}
DESCRIBED_TYPE(AgentSwapToMatch, "PuzzleGame.AgentSwapToMatch")
void AgentComboMaker::Describe(TypeDescription<AgentComboMaker> type) {
    type.Base<AgentComponent>().Fields<&AgentComboMaker::match, &AgentComboMaker::onSwapToMatch>();
}
DESCRIBED_TYPE(AgentComboMaker, "PuzzleGame.AgentComboMaker")
void AgentTapToBreak::Describe(TypeDescription<AgentTapToBreak> type) {
    type.Base<AgentComponent>()
        .Fields<&AgentTapToBreak::tryMakeShuffle, &AgentTapToBreak::match, &AgentTapToBreak::setNextMove>();
}
DESCRIBED_TYPE(AgentTapToBreak, "PuzzleGame.AgentTapToBreak")
void AgentTapToCollapse::Describe(TypeDescription<AgentTapToCollapse> type) {
    type.Base<AgentComponent>().Fields<&AgentTapToCollapse::setNextMove>();
}
DESCRIBED_TYPE(AgentTapToCollapse, "PuzzleGame.AgentTapToCollapse")
void AgentTapToTriangle::Describe(TypeDescription<AgentTapToTriangle> type) {
    type.Base<AgentComponent>()
        .Fields<&AgentTapToTriangle::colorTrait, &AgentTapToTriangle::smartTapToTriangle, &AgentTapToTriangle::minTry,
                &AgentTapToTriangle::maxTry, &AgentTapToTriangle::setNextMove>()
        .Mark(Handlers<&AgentTapToTriangle::OnClearCache>());
}
DESCRIBED_TYPE(AgentTapToTriangle, "PuzzleGame.AgentTapToTriangle")
void AgentDragToLine::Describe(TypeDescription<AgentDragToLine> type) {
    type.Base<AgentComponent>()
        .Fields<&AgentDragToLine::colorTrait, &AgentDragToLine::onDragToLine, &AgentDragToLine::onDragToLineEnd>()
        .Mark(Handlers<&AgentDragToLine::OnClearCache>());
}
DESCRIBED_TYPE(AgentDragToLine, "PuzzleGame.AgentDragToLine")

// --- The agent ---

void Agent::OnEnabled() {
    random.Seed(DateTime::UtcNow().Millisecond());
    // With an empty list the next MakeMove gathers the cells again.
    cells.clear();
    for (const Ref<AgentComponent> &component : agentComponents) {
        component->agent = this;
        component->simulator = simulator;
    }
    nextMoveTime = FrameTime::SinceStart() + 0.1f;
}

void Agent::OnUpdate() {
    if (nextMoveTime > FrameTime::SinceStart())
        return;
    // Counted from now, so a slow frame isn't followed by extra moves. With an interval of 0.3 and
    // a range of 0.1 the pause lies between 0.25 and 0.35 seconds.
    nextMoveTime = FrameTime::SinceStart() + moveInterval + random.NextFloat(-moveRandomRange, moveRandomRange) * 0.5f;
    MakeMove();
}

// Gathers the cells once and keeps them until OnEnabled. The given board only supplies these
// cells; the strategies use their own simulator.
void Agent::MakeMove(BoardSimulator &board) {
    if (cells.empty()) {
        const int32_t layer = depth ? depth->DefaultValue() : 0;
        for (const Vector3Int &cell : board.Cells()) {
            if (cell.z == layer)
                cells.push_back(cell);
        }
    }
    if (cells.empty())
        return;
    for (const Ref<AgentComponent> &component : agentComponents) {
        if (component->Host()->IsActiveInHierarchy())
            component->NextMove();
    }
}

Vector3Int Agent::RandomCell() {
    randomCellIndex = size_t(random.NextInt(0, int32_t(cells.size())));
    return cells[randomCellIndex];
}

// --- Swaps ---

bool AgentComponent::TryGetRandomPair(const Vector3Int &randomCell, const Ref<MatchMechanic> &match, bool checkMatch,
                                      DualVector3Int &pair) const {
    // The first cell is set even if the search fails, so only a true result makes the pair usable.
    pair = {randomCell, {}};
    // Going round from a random start tries each neighbour once at most: a start of 2 gives the
    // indices 2, 3, 0, 1.
    const int32_t start = Agent().Random().NextInt(0, int32_t(std::size(neighbors)));
    for (size_t i = 0; i < std::size(neighbors); ++i) {
        const Vector3Int neighbor = randomCell + neighbors[(size_t(start) + i) % std::size(neighbors)];
        if (Simulator().TileExists(neighbor) && (!checkMatch || match->CellsHasFutureMatches(neighbor, randomCell))) {
            pair.vector1 = neighbor;
            return true;
        }
    }
    return false;
}

bool AgentSwapToMatch::NextMove() {
    DualVector3Int pair;
    if (!TryGetRandomPair(Agent().RandomCell(), match, smartSwapToMatch, pair))
        return false;
    onSwapToMatch.Invoke(pair);
    return true;
}

// Searches the whole list, beginning at the index that the last RandomCell call left. With 10
// cells and index 7 the order is 7, 8, 9, 0 and on to 6. The remainder also keeps an old index in
// range if the list has become shorter.
bool AgentComboMaker::NextMove() {
    const std::vector<Vector3Int> &cells = Agent().Cells();
    for (size_t i = 0; i < cells.size(); ++i) {
        if (TryGetComboPair(cells[(Agent().RandomCellIndex() + i) % cells.size()])) {
            onSwapToMatch.Invoke(pair);
            return true;
        }
    }
    return false;
}

bool AgentComboMaker::TryGetComboPair(const Vector3Int &cell) {
    const Block block = Simulator().GetBlock(cell);
    if (!block)
        return false;
    const int32_t start = Agent().Random().NextInt(0, int32_t(std::size(neighbors)));
    for (size_t i = 0; i < std::size(neighbors); ++i) {
        const Vector3Int neighbor = cell + neighbors[(size_t(start) + i) % std::size(neighbors)];
        const Block other = Simulator().GetBlock(neighbor);
        if (other && match->IsCombo(block, other) && match->CellsHasFutureMatches(cell, neighbor)) {
            // Stored in the member, which NextMove sends on.
            pair = {cell, neighbor};
            return true;
        }
    }
    return false;
}

// --- Taps ---

bool AgentTapToBreak::NextMove() {
    const Vector3Int cell = Agent().RandomCell();
    // The pair only proves that a swap exists and is then dropped; the tap goes to the drawn cell.
    if (DualVector3Int pair; tryMakeShuffle && !TryGetRandomPair(cell, match, true, pair))
        return false;
    setNextMove.Invoke(cell);
    return true;
}

bool AgentTapToCollapse::NextMove() {
    setNextMove.Invoke(Agent().RandomCell());
    return true;
}

bool AgentTapToTriangle::NextMove() {
    const Vector3Int cell = Agent().RandomCell();
    if (smartTapToTriangle) {
        // Each smart call counts as a try, even one that hits the wrong colour. Both numbers start
        // at 0, so the first call only draws a limit. With a limit of 5 the next five calls may
        // tap and the sixth resets.
        if (tries++ >= tryLimit) {
            OnClearCache();
            return false;
        }
        const Block block = Simulator().GetBlock(cell);
        if (!block)
            return false;
        // The first block hit after a reset sets the colour for the tries that follow.
        if (cachedTriangleColorTraitValue == noColor)
            cachedTriangleColorTraitValue = block.GetTraitValue(colorTrait);
        if (!block.TraitEquals(colorTrait, cachedTriangleColorTraitValue))
            return false;
    }
    setNextMove.Invoke(cell);
    return true;
}

void AgentTapToTriangle::OnClearCache() {
    tries = 0;
    tryLimit = Agent().Random().NextInt(minTry, maxTry);
    cachedTriangleColorTraitValue = noColor;
}

// --- Lines ---

bool AgentDragToLine::NextMove() {
    // The end of a line counts as a move too. It is also raised when no line could begin because
    // the random cell has no block.
    if (DualVector3Int drag; GetNextLineDrag(Agent().RandomCell(), drag))
        onDragToLine.Invoke(drag);
    else
        onDragToLineEnd.Invoke(true);
    return true;
}

bool AgentDragToLine::GetNextLineDrag(const Vector3Int &randomCell, DualVector3Int &drag) {
    // A line under way ignores the random cell and goes on from its last end: after a step from
    // (1, 1) to (2, 1) the next starts at (2, 1). It keeps the colour of its first block.
    if (cachedPreviousDrag) {
        drag.vector0 = cachedPreviousDrag->vector1;
    } else {
        const Block block = Simulator().GetBlock(randomCell);
        if (!block)
            return false;
        cachedLineColorTraitValue = block.GetTraitValue(colorTrait);
        drag.vector0 = randomCell;
        cachedLineCells = {randomCell};
    }
    std::array<Vector3Int, 8> directions{
        {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {1, 1, 0}, {1, -1, 0}, {-1, 1, 0}, {-1, -1, 0}}};
    ShuffleList(directions, Agent().Random());
    for (const Vector3Int &direction : directions) {
        const Vector3Int cell = drag.vector0 + direction;
        const Block block = Simulator().GetBlock(cell);
        // Cells already in the line are refused, so no cell is visited twice.
        if (!block || !block.TraitEquals(colorTrait, cachedLineColorTraitValue) ||
            std::ranges::count(cachedLineCells, cell) > 0)
            continue;
        drag.vector1 = cell;
        cachedLineCells.push_back(cell);
        cachedPreviousDrag = drag;
        return true;
    }
    // At a dead end the line is forgotten, so the next move starts at a random cell.
    OnClearCache();
    return false;
}

void AgentDragToLine::OnClearCache() {
    cachedPreviousDrag.reset();
    cachedLineColorTraitValue = -1;
    cachedLineCells.clear();
}

}
