/*
 * Finds targets for a power by passing the work to a selector made from the definition's asset.
 * Attach decides whether there is a board to search and initializes the selector; after that,
 * GatherTargets resets it with the current scene, and single targets are then requested from it.
 * Without a selector or a board model, the module stays attached but offers no targets.
 */
#include "BoardPowers/Modules/TargetingModule.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

TargetingModule::TargetingModule(std::string name, int32_t count, const MatchGame::TargetSelectorDefinition *selector)
    : BaseTargetingModule(std::move(name), count),
      targetSelector(selector ? selector->CreateTargetSelector() : nullptr) {}

MatchGame::TargetScene TargetingModule::Scene() const {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    if (!board)
        return {};
    return {.boardModel = board->BoardModel(), .simulator = board->Simulator(), .blockGoalSet = board->BlockGoalSet()};
}

void TargetingModule::Attach() {
    const MatchGame::TargetScene scene = Scene();
    // Decided once here and relied on by the other methods, so a board model that appears after
    // Attach isn't noticed until the next one.
    hasBoard = targetSelector && scene.boardModel;
    if (hasBoard)
        targetSelector->Initialize(scene);
}

void TargetingModule::GatherTargets() {
    // Builds the scene anew, so the selector works with what the board communicator returns now,
    // not at Attach.
    if (hasBoard)
        targetSelector->Reset(Scene());
}

std::optional<ValidTarget> TargetingModule::GetValidTarget() {
    // No value means that there is nothing to search. A search that finds nothing still returns a
    // value, with IsValid false, so callers must check both.
    if (!hasBoard)
        return std::nullopt;
    const MatchGame::TargetLocation location = targetSelector->GetValidTarget(1);
    return ValidTarget{.IsValid = location.IsValid(), .GridKey = location.gridKey};
}

bool TargetingModule::HasMoreTargets() { return hasBoard && targetSelector->HasMoreTargets(); }

std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> TargetingModuleDefinition::Create() {
    return std::make_shared<TargetingModule>(Name(), ModuleIntFieldModifier::ApplyAll(countModifiers, count),
                                             targetSelector.Get());
}

bool TargetingModuleDefinition::CanAttach(const IActionablePower &owner, bool) const {
    const IPowersBoardCommunicator *board = owner.PowersBoardCommunicator();
    // A power without a board communicator may have the module too; only the live puzzle mode
    // refuses it.
    return !board || board->PowerCommunicationMode() != PowerCommunicationMode::LIVE_PUZZLE_GAME;
}

float TargetingModuleDefinition::GetBoardRanking(const BlockerSet &blockerSet,
                                                 const MatchGame::BlockGoalSet &blockGoalSet) const {
    if (!targetSelector)
        return 0;
    // Uses a temporary selector that has never been initialized with a scene, so the ranking rests
    // on the two sets alone. A selector's ranking of 4 with a rankingWeight of 0.5 gives 2.
    return targetSelector->CreateTargetSelector()->GetBoardRanking(blockerSet, blockGoalSet) * rankingWeight;
}

void TargetingModuleDefinition::Describe(TypeDescription<TargetingModuleDefinition> type) {
    type.Base<PowerModuleDefinition>()
        .Fields<&TargetingModuleDefinition::count, &TargetingModuleDefinition::countModifiers,
                &TargetingModuleDefinition::targetSelector, &TargetingModuleDefinition::rankingWeight>();
}
DESCRIBED_TYPE(TargetingModuleDefinition, "BoardPowers.TargetingModuleDefinition")

}
