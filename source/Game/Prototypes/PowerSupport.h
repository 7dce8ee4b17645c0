#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/Modules/TargetingModule.h"
#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {
class BreakMechanic;
class MorphMechanic;
}

// Pets on boards that play on: a power finds its cells by the board's own rules, and leaves commands for them in its
// input. The level hands these to the board's PowerSupportMechanic, which does at once what they ask for.
namespace Tarrowby {

enum class CommandType : int32_t { Break = 0, Morph = 1 };

struct CommandActionDefinition final : BoardPowers::PowerActionDefinition {
    // Its default value is the layer of the cell.
    Ref<PuzzleGame::Trait> depthId;
    CommandType commandType = CommandType::Break;
    Ref<PuzzleGame::BlockDefinition> morphBlockDefinition;

    std::unique_ptr<BoardPowers::IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<CommandActionDefinition> type);
};

class CommandAction final : public BoardPowers::PowerActionOf<CommandActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

    int32_t Depth() const { return definition.depthId ? definition.depthId->DefaultValue() : 0; }
    Tarrowby::CommandType CommandType() const { return definition.commandType; }
    const Ref<PuzzleGame::BlockDefinition> &MorphBlockDefinition() const { return definition.morphBlockDefinition; }

protected:
    void Start() override;
};

class PowerSupportMechanic final : public PuzzleGame::Mechanic, public PuzzleGame::IFinalSetup {
public:
    // With its delay in milliseconds, once for each command that has changed any block.
    PuzzleGame::OrderedEvent<Ref<PuzzleGame::Trait>, int32_t> onPowerMorph;

    void FinalSetup() override {}
    // Where something else has come to a cell that was to change, another one is chosen.
    void HandlePowerActionApplication(const BoardPowers::PowerActionApplication &application);

    static void Describe(TypeDescription<PowerSupportMechanic> type);

private:
    bool FindMorphTarget(Vector3Int &cell) const;

    Ref<PuzzleGame::BreakMechanic> breakMechanic;
    Ref<PuzzleGame::MorphMechanic> morphMechanic;
    // What may change. Every target passes the first rule.
    std::vector<Ref<PuzzleGame::TargetRule>> morphTargets;
    // What the new blocks keep of the old ones.
    Ref<PuzzleGame::Trait> morphCustomTrait;
    Ref<PuzzleGame::Trait> morphTrait;
    int32_t morphDelayMilliseconds = 0;
};

}

namespace Tarrowby::MiniGames {

// Aims by the target rules of the board, one cell ahead.
class TargetingModule final : public BoardPowers::BaseTargetingModule {
public:
    using Rules = std::vector<Ref<PuzzleGame::TargetRule>>;

    TargetingModule(std::string name, int32_t count, Rules targetRules)
        : BaseTargetingModule(std::move(name), count), targetRules(std::move(targetRules)) {}

    void Attach() override;
    void GatherTargets() override { hasGatheredTarget = tryGetTarget && tryGetTarget(gatheredTarget); }
    std::optional<BoardPowers::ValidTarget> GetValidTarget() override;
    bool HasMoreTargets() override { return hasGatheredTarget; }

private:
    const Rules targetRules;
    BoardPowers::LivePuzzleGamePowersBoardCommunicator::TryGetTarget tryGetTarget;
    Vector3Int gatheredTarget;
    bool hasGatheredTarget = false;
};

class TargetingModuleDefinition final : public BoardPowers::PowerModuleDefinition {
public:
    int32_t count = 1;
    TargetingModule::Rules targetRules;

    std::shared_ptr<Norvex::IOwnedModule<BoardPowers::IActionablePower>> Create() override;
    float GetBoardRanking(const BlockerSet &, const MatchGame::BlockGoalSet &) const override { return 1; }
    static void Describe(TypeDescription<TargetingModuleDefinition> type);
};

// What a board's targets are worth, for rules that compare them. The highest come first.
class TargetRule {
public:
    virtual ~TargetRule() = default;

    bool enabled = true;
    Ref<PuzzleGame::BoardSimulator> simulator;
    const MatchGame::BlockGoalSet *blockGoalSet = nullptr;
    int32_t id = 0;
    std::string name;

    virtual float GetBlockScore(const PuzzleGame::Block &block, const Vector3Int &cell) = 0;
    virtual void Reset() {}
    virtual void GatherDepths(std::vector<int32_t> &) {}
    // Below zero when the first one comes first.
    virtual int32_t CompareScore(float first, float second) const { return (second > first) - (second < first); }
};

class TargetRuleDefinition : public Norvex::DataId, public BoardPowers::IBoardRankable {
public:
    float rankingWeight = 1;
    float boardCountRankingWeight = 1;

    float GetBoardRanking(const BlockerSet &, const MatchGame::BlockGoalSet &) const override { return 0; }
    static void Describe(TypeDescription<TargetRuleDefinition> type);
};

}
