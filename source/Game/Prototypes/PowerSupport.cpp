/*
 * Lets powers break or morph blocks on a board of the second engine. A CommandAction queues its
 * current grid key together with itself on the PowerInput; when the application reaches
 * PowerSupportMechanic, the action is cast back and tells which command to run, on which layer and
 * with which block. TargetingModule supplies cells chosen by the board's target rules and holds
 * one target ahead, so it has to be attached before targets are gathered.
 */
#include "Game/Prototypes/PowerSupport.h"

#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/PowersMechanic.h"
#include "Foundation/Describe.h"
#include "SecondEngine/Breaking/BreakMechanic.h"
#include "SecondEngine/Breaking/MorphMechanic.h"
#include "SecondEngine/Breaking/TargetRule.h"

namespace Tarrowby {

DESCRIBED_ENUM(CommandType, "CommandType", {"Break", CommandType::Break}, {"Morph", CommandType::Morph})

std::unique_ptr<BoardPowers::IPowerAction> CommandActionDefinition::CreatePowerAction() const {
    return std::make_unique<CommandAction>(*this);
}
void CommandActionDefinition::Describe(TypeDescription<CommandActionDefinition> type) {
    type.Base<PowerActionDefinition>()
        .Fields<&CommandActionDefinition::depthId, &CommandActionDefinition::commandType,
                &CommandActionDefinition::morphBlockDefinition>();
}
DESCRIBED_TYPE(CommandActionDefinition, "CommandActionDefinition")
void PowerSupportMechanic::Describe(TypeDescription<PowerSupportMechanic> type) {
    using Self = PowerSupportMechanic;
    type.Base<Mechanic>()
        .Fields<&Self::breakMechanic, &Self::morphMechanic, &Self::morphTargets, &Self::morphCustomTrait,
                &Self::onPowerMorph, &Self::morphTrait, &Self::morphDelayMilliseconds>();
}
DESCRIBED_TYPE(PowerSupportMechanic, "PowerSupportMechanic")

void CommandAction::Start() {
    const auto *keys = GetPowerModule<BoardPowers::GridKeysModule>();
    auto *input = keys && BoardCommunicator() ? BoardCommunicator()->GetInput<BoardPowers::PowerInput>() : nullptr;
    if (input)
        input->AddAction({.gridKeys = {keys->GetCurrent()}, .action = this});
    // Reached whether or not anything was queued: a missing key module, communicator or PowerInput
    // only means that the action has no effect on the board.
    Complete();
}

// `cell` is both input and output: the given cell is tried first, and only if it fails may the
// rules replace it. When the result is false, `cell` may already have been changed, so callers
// must not use it.
bool PowerSupportMechanic::FindMorphTarget(Vector3Int &cell) const {
    // Captures `cell` by reference, so that the same test can run again on the replacement.
    const auto isRight = [&] {
        const PuzzleGame::Block block = Simulator().GetBlock(cell);
        if (!block || Simulator().IsLocked(block) || Simulator().IsLocked(cell))
            return false;
        if (morphTargets.empty())
            return true;
        // The rule is given this board's simulator before it judges a cell.
        morphTargets.front()->SetSimulator(Simulator());
        return morphTargets.front()->Pass(cell);
    };
    // The order matters: the second isRight() runs only after the search has written a new cell,
    // and it rejects a find that is locked or fails the first rule.
    return isRight() ||
           (!morphTargets.empty() && Simulator().TryGetPowerTargetWithCustomRules(morphTargets, cell) && isRight());
}

void PowerSupportMechanic::HandlePowerActionApplication(const BoardPowers::PowerActionApplication &application) {
    const auto *command = dynamic_cast<const CommandAction *>(application.action.Get());
    // Applications of other kinds of action are ignored.
    if (!command)
        return;
    bool hasMorphed = false;
    for (const Vector2Int &key : application.gridKeys) {
        // A grid key has only x and y, and the command adds the layer: key (3, 5) with depth 1
        // becomes cell (3, 5, 1).
        Vector3Int cell{key.x, key.y, command->Depth()};
        if (command->CommandType() == CommandType::Break) {
            // A break keeps to the cell it was given; only morphs may move to another one.
            if (breakMechanic)
                breakMechanic->TryBreakAt(cell);
        } else if (morphMechanic && command->MorphBlockDefinition() && FindMorphTarget(cell)) {
            morphMechanic->Morph(cell, command->MorphBlockDefinition(), morphCustomTrait);
            hasMorphed = true;
        }
    }
    // One event covers the whole application: three keys of which two morph still raise it once,
    // and none if no morph was carried out.
    if (hasMorphed)
        onPowerMorph.Invoke(morphTrait, morphDelayMilliseconds);
}

}

namespace Tarrowby::MiniGames {

// Only the live communicator can search by these rules. With another one the function stays empty,
// and GatherTargets() then finds no target.
void TargetingModule::Attach() {
    auto *board = dynamic_cast<BoardPowers::LivePuzzleGamePowersBoardCommunicator *>(BoardCommunicator());
    if (board)
        tryGetTarget = board->TryGetTargetWithCustomRules(targetRules);
    else
        tryGetTarget = nullptr;
}

std::optional<BoardPowers::ValidTarget> TargetingModule::GetValidTarget() {
    if (!hasGatheredTarget)
        return BoardPowers::ValidTarget();
    // Copied first, because GatherTargets() writes the next target into the same field.
    const Vector3Int target = gatheredTarget;
    GatherTargets();
    return BoardPowers::ValidTarget{.IsValid = true, .GridKey = {target.x, target.y}};
}

std::shared_ptr<Norvex::IOwnedModule<BoardPowers::IActionablePower>> TargetingModuleDefinition::Create() {
    return std::make_shared<TargetingModule>(Name(), count, targetRules);
}
void TargetingModuleDefinition::Describe(TypeDescription<TargetingModuleDefinition> type) {
    type.Base<PowerModuleDefinition>()
        .Fields<&TargetingModuleDefinition::count, &TargetingModuleDefinition::targetRules>();
}
DESCRIBED_TYPE(TargetingModuleDefinition, "MiniGames.TargetingModuleDefinition")

void TargetRuleDefinition::Describe(TypeDescription<TargetRuleDefinition> type) {
    type.Base<DataId>()
        .Abstract()
        .Fields<&TargetRuleDefinition::rankingWeight, &TargetRuleDefinition::boardCountRankingWeight>();
}
DESCRIBED_TYPE(TargetRuleDefinition, "MiniGames.TargetRuleDefinition")

}
