#include "MatchGame/Levels/LevelDefinition.h"

#include "MatchGame/Simulator/BoardServices.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace MatchGame {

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
    for (const Ref<BoardStateDefinition> &board : BoardStates()) {
        if (board)
            board->Check(loader);
        else
            loader.ReportProblem(*this, {}, "The level lacks a boardStateDefinition");
        areBoardsSound &= board && !loader.HasProblems(*board);
    }
    return areBoardsSound && !loader.HasProblems(*this);
}

std::vector<Ref<BoardStateDefinition>> LevelDefinition::BoardStates() const {
    std::vector<Ref<BoardStateDefinition>> states;
    for (const BoardSimulatorComponent &board : boardSimulatorPrototypes)
        states.push_back(board.boardStateDefinition);
    return states.empty() ? AbstractLevelDefinition::BoardStates() : states;
}

Ref<BoardStateDefinition> LevelDefinition::ActiveBoardState() const {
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

int32_t LevelDefinition::MoveCount() const {
    if (const IntGoal *goal = FindMovesGoal())
        return goal->Count();
    BoardServices::Current().LogError("LevelDefinition", "MoveCount", "No IntGoal defined for moves");
    return 0;
}

void LevelDefinition::SetMoveCount(int32_t value) {
    if (const IntGoal *goal = FindMovesGoal())
        intGoalPrototypes[goal - intGoalPrototypes.data()].SetCount(value);
    else
        BoardServices::Current().LogError("LevelDefinition", "MoveCount", "no intGoal defined for moves");
}

int32_t LevelDefinition::GenerateHash() const {
    // Stored hashes depend on nothing but the number of boards.
    uint32_t hash = 36469;
    for (size_t i = 0; i < boardSimulatorPrototypes.size(); i++)
        hash *= 17;
    return static_cast<int32_t>(hash);
}

int32_t LevelSettings::ScoreFor(int32_t points) const {
    return static_cast<int32_t>(std::ceil(static_cast<float>(points) * scoreMultiplier));
}

std::vector<BoardSimulatorComponent> LevelDefinition::CreateBoards(BoardInit init) const {
    std::vector<BoardSimulatorComponent> boards;
    for (const BoardSimulatorComponent &designed : boardSimulatorPrototypes) {
        init.boardIndex = static_cast<int32_t>(boards.size());
        init.lastBoard = &designed == &boardSimulatorPrototypes.back();
        BoardSimulatorComponent board = designed.Create(init);
        if (!boards.empty())
            board.BuildHarvestFactories(prototype.contiguous, boards.back());
        boards.push_back(std::move(board));
    }
    return boards;
}

std::vector<IntGoal> LevelDefinition::CreateIntGoals() const {
    std::vector<IntGoal> goals;
    for (const IntGoal &prototype : intGoalPrototypes) {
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

void LevelDefinition::Describe(TypeDescription<LevelDefinition> type) {
    type.Base<AbstractLevelDefinition>()
        .Fields<&LevelDefinition::prototype, &LevelDefinition::boardSimulatorPrototypes,
                &LevelDefinition::intGoalPrototypes>();
}
DESCRIBED_TYPE(LevelDefinition, "MatchGame.LevelDefinition")

}
