/*
 * Checks a level's data and creates from it what is needed for play. Check comes first and reports
 * what makes a level unplayable; FindDoubts relies on its success and builds trial simulators and
 * board models to find likely mistakes. For play, CreateBoards and CreateIntGoals make fresh
 * copies of the prototypes, so the asset keeps its designed values. Both checks reach the boards
 * through the virtual BoardStates, which lets a level with several boards share the code.
 */
#include "MatchGame/Levels/LevelDefinition.h"

#include "MatchGame/Board/DryColumns.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <set>

namespace MatchGame {

// An empty list gives false here, but true in IsAllGameModes.
bool AbstractLevelDefinition::IsAnyGameMode(std::span<const std::string> gameModes) const {
    const std::string own = GameMode();
    return std::any_of(gameModes.begin(), gameModes.end(),
                       [&](const std::string &mode) { return Contains(own, mode); });
}
bool AbstractLevelDefinition::IsAllGameModes(std::span<const std::string> gameModes) const {
    const std::string own = GameMode();
    return std::all_of(gameModes.begin(), gameModes.end(),
                       [&](const std::string &mode) { return Contains(own, mode); });
}

bool AbstractLevelDefinition::Check(AssetLoader &loader) const {
    CheckSettings(loader);
    bool areBoardsSound = true;
    // The loop goes on after a bad board, so that one run reports the problems of all boards.
    for (const Ref<BoardStateDefinition> &board : BoardStates()) {
        if (board)
            board->Check(loader);
        else
            loader.ReportProblem(*this, {}, "The level lacks a boardStateDefinition");
        // The test for null must stay in front, since HasProblems takes the board by reference.
        areBoardsSound &= board && !loader.HasProblems(*board);
    }
    return areBoardsSound && !loader.HasProblems(*this);
}

// Returns the indices of the goals that are reached before the first move. This takes a simulator, as some mechanics
// set the count of a goal themselves, or raise it while the level is played.
static std::vector<int32_t> FindIdleGoals(const BoardStateDefinition &board) {
    std::vector<int32_t> idle;
    // Spares the cost of a simulator when no goal is complete as written in the file.
    if (std::ranges::none_of(board.blockGoalSet.Goals(), &BlockGoal::IsComplete))
        return idle;
    // Declared before the simulator, so that it is destroyed after it; init passes on just a
    // pointer.
    const BaseBoardServices services(false);
    BoardInit init;
    init.services = &services;
    const std::unique_ptr<Simulator> simulator = board.CreateSimulator(init);
    const std::vector<BlockGoal> &goals = simulator->GetBlockGoalSet()->Goals();
    for (int32_t i = 0; i < std::ssize(goals); ++i) {
        if (goals[i].IsComplete() && !goals[i].lockComplete)
            idle.push_back(i);
    }
    return idle;
}

// A block of unknown kind gets its own depth as the usual one, so FindMisplacedBlock doesn't
// report it.
static int32_t UsualDepth(const BlockModel &block, const BoardModel &board) {
    const BlockDefinition *const kind = board.Definition().FindBlock(block.name);
    return kind ? kind->DefaultDepth() : block.Depth();
}

// Returns a block that isn't in the usual layer of its kind; null if there is none. One is enough for the report: a
// layer missing in the file shifts all layers after it.
static const BlockModel *FindMisplacedBlock(const BoardModel &board) {
    const BlockModel *misplaced = nullptr;
    board.ForEachBlock([&](const BlockModel &block) {
        // ForEachBlock visits the remaining blocks too, so this test keeps the first find. The
        // result points into the board, which must live as long as it is used.
        if (!misplaced && block.Depth() != UsualDepth(block, board))
            misplaced = &block;
    });
    return misplaced;
}

std::vector<LevelDoubt> AbstractLevelDefinition::FindDoubts() const {
    std::vector<LevelDoubt> doubts;
    for (const Ref<BoardStateDefinition> &state : BoardStates()) {
        std::set<const BlockDetector *> asked;
        // The const overload of Goals is chosen on purpose: the other one writes the set pointers
        // of the goals, and this asset should only be read.
        const std::vector<BlockGoal> &goals = std::as_const(state->blockGoalSet).Goals();
        for (int32_t i = 0; i < std::ssize(goals); ++i) {
            // Detectors are compared by address. For the detectors A, B, A the goal with index 2
            // is reported, not the one with index 0.
            if (!asked.insert(goals[i].blockDetector.Get()).second)
                doubts.push_back(
                    {state.Get(), {"blockGoalSet", "goals", i, "blockDetector"}, "Another goal asks for the same"});
        }
        for (const int32_t goal : FindIdleGoals(*state))
            doubts.push_back({state.Get(), {"blockGoalSet", "goals", goal, "count"}, "The goal asks for nothing"});
        const std::unique_ptr<BoardModel> board = state->CreateBoardModel(0);
        // The path names the layer where the block is, the text the one where it belongs: a block
        // in layer 3 whose usual depth is 4 gives layers[3] and "belongs into layers[4]". Columns
        // are examined only if no block is misplaced.
        if (const BlockModel *const block = FindMisplacedBlock(*board))
            doubts.push_back({state.Get(),
                              {"boardModel", "layers", block->Depth()},
                              Format("{0} belongs into layers[{1}]", block->name.Text(), UsualDepth(*block, *board))});
        else if (const std::string problem = FindDryColumns(*board); !problem.empty())
            doubts.push_back({state.Get(), {"boardModel", "tileRows"}, problem});
    }
    return doubts;
}

std::vector<Ref<BoardStateDefinition>> LevelDefinition::BoardStates() const {
    std::vector<Ref<BoardStateDefinition>> states;
    for (const BoardSimulatorComponent &board : boardSimulatorPrototypes)
        states.push_back(board.boardStateDefinition);
    // Without prototypes, the base class returns activeBoardState as the single entry. That entry
    // may be null, which Check reports.
    return states.empty() ? AbstractLevelDefinition::BoardStates() : states;
}

Ref<BoardStateDefinition> LevelDefinition::ActiveBoardState() const {
    // The test for an empty list also protects front() below.
    if (activeBoardState || boardSimulatorPrototypes.empty())
        return activeBoardState;
    return boardSimulatorPrototypes.front().boardStateDefinition;
}

const IntGoal *LevelDefinition::FindMovesGoal() const {
    for (const IntGoal &goal : intGoalPrototypes) {
        if (goal.bindingKey == prototype.movesBindingKey)
            return &goal;
    }
    return nullptr;
}

// A level without a moves goal logs an error and counts as having 0 moves.
int32_t LevelDefinition::MoveCount() const {
    if (const IntGoal *goal = FindMovesGoal())
        return goal->Count();
    BoardServices::Current().LogError("LevelDefinition", "MoveCount", "No IntGoal defined for moves");
    return 0;
}

void LevelDefinition::SetMoveCount(int32_t value) {
    // FindMovesGoal returns a pointer to const, so its distance from the start of the vector
    // serves as the index of the element to change.
    if (const IntGoal *goal = FindMovesGoal())
        intGoalPrototypes[goal - intGoalPrototypes.data()].SetCount(value);
    else
        BoardServices::Current().LogError("LevelDefinition", "MoveCount", "no intGoal defined for moves");
}

int32_t LevelDefinition::GenerateHash() const {
    // The hash depends on the number of boards alone, so that it matches the hashes that are stored already.
    uint32_t hash = 36469;
    for (size_t i = 0; i < boardSimulatorPrototypes.size(); i++)
        hash *= 17;
    // Unsigned arithmetic lets the product wrap without undefined behaviour. Two boards give 36469
    // * 17 * 17 = 10539541; four give 3045927349, which doesn't fit int32_t and comes out as
    // -1249039947.
    return static_cast<int32_t>(hash);
}

// Fractions are rounded up: 5 points at a multiplier of 1.5 are 7.5 and become 8.
int32_t LevelSettings::ScoreFor(int32_t points) const {
    return static_cast<int32_t>(std::ceil(static_cast<float>(points) * scoreMultiplier));
}

std::vector<BoardSimulatorComponent> LevelDefinition::CreateBoards(BoardInit init) const {
    std::vector<BoardSimulatorComponent> boards;
    for (const BoardSimulatorComponent &designed : boardSimulatorPrototypes) {
        init.boardIndex = static_cast<int32_t>(boards.size());
        // Compares addresses, not contents, so two boards with equal settings aren't confused. The
        // loop variable must therefore remain a reference.
        init.lastBoard = &designed == &boardSimulatorPrototypes.back();
        BoardSimulatorComponent board = designed.Create(init);
        // The first board has no predecessor. For the others, back() is still the previous board,
        // as the new one is added afterwards.
        if (!boards.empty())
            board.BuildHarvestFactories(prototype.contiguous, boards.back());
        boards.push_back(std::move(board));
    }
    return boards;
}

std::vector<IntGoal> LevelDefinition::CreateIntGoals() const {
    std::vector<IntGoal> goals;
    for (const IntGoal &prototype : intGoalPrototypes) {
        // Two prototypes with one key and counts of 20 and 5 become a single goal with 25. It
        // keeps the target of the first; the later target is dropped.
        const auto same = std::find_if(goals.begin(), goals.end(),
                                       [&](const IntGoal &goal) { return goal.bindingKey == prototype.bindingKey; });
        if (same == goals.end())
            goals.push_back(prototype);
        else
            same->SetCount(same->Count() + prototype.Count());
    }
    return goals;
}

void AbstractLevelModel::Describe(TypeDescription<AbstractLevelModel> type) {
    type.Fields<&AbstractLevelModel::difficulty>();
}

void AbstractLevelDefinition::Describe(TypeDescription<AbstractLevelDefinition> type) {
    using Self = AbstractLevelDefinition;
    type.Base<NamedAsset>().Fields<&Self::levelHash, &Self::musicDefinition, &Self::activeBoardState>();
}

void LevelSettings::Describe(TypeDescription<LevelSettings> type) {
    type.Fields<&LevelSettings::levelGoalSetBindingKey, &LevelSettings::movesBindingKey,
                &LevelSettings::scoreBindingKey, &LevelSettings::contiguous, &LevelSettings::scoreMultiplier>();
}

// The running boards and counted goals don't appear here, since CreateBoards and CreateIntGoals
// return them to the caller instead of storing them in the level.
void LevelDefinition::Describe(TypeDescription<LevelDefinition> type) {
    type.Base<AbstractLevelDefinition>()
        .Fields<&LevelDefinition::prototype, &LevelDefinition::boardSimulatorPrototypes,
                &LevelDefinition::intGoalPrototypes>();
}
DESCRIBED_TYPE(LevelDefinition, "MatchGame.LevelDefinition")

}
