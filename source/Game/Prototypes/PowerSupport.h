#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/Modules/TargetingModule.h"
#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {
class BreakMechanic;
class MorphMechanic;
}

// Pets' powers on boards of the second engine. A power finds cells by the board's own rules and adds commands for them
// to the PowerInput. The board's PowerSupportMechanic carries these out at once.
namespace Tarrowby {

enum class CommandType : int32_t { Break = 0, Morph = 1 };

struct CommandActionDefinition final : BoardPowers::PowerActionDefinition {
    // The command acts on the layer whose number is this trait's default value, or on layer 0 without a trait.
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
    // Raised once for each command that has changed any block. The number is how long the listener's effect should
    // wait, in milliseconds.
    PuzzleGame::OrderedEvent<Ref<PuzzleGame::Trait>, int32_t> onPowerMorph;

    void FinalSetup() override {}
    // Carries out what a power asks for. If another block has come to a cell that was to change, another cell is
    // chosen.
    void HandlePowerActionApplication(const BoardPowers::PowerActionApplication &application);

    static void Describe(TypeDescription<PowerSupportMechanic> type);

private:
    bool FindMorphTarget(Vector3Int &cell) const;

    Ref<PuzzleGame::BreakMechanic> breakMechanic;
    Ref<PuzzleGame::MorphMechanic> morphMechanic;
    // The rules that choose another block if a power's target can't morph. A block that fails the first rule never
    // morphs, even if the power aims at it.
    std::vector<Ref<PuzzleGame::TargetRule>> morphTargets;
    // A morphing block keeps its value of morphCustomTrait. morphTrait is only an argument of the event onPowerMorph.
    Ref<PuzzleGame::Trait> morphCustomTrait;
    Ref<PuzzleGame::Trait> morphTrait;
    int32_t morphDelayMilliseconds = 0;
};

}

namespace Tarrowby::MiniGames {

// Chooses targets by the rules of the board. The next target is always found in advance.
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

// Base class of rules that give each block a score as a target. The highest scores come first.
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
    // Compares two scores: below 0 if the first one comes first.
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
