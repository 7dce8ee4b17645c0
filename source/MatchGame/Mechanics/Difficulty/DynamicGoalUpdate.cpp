/*
 * Holds back the completion of one goal while others are unfinished, and raises its count as
 * matching blocks are created. TieGoals looks up the goals by block and variant, locks the target
 * and lists the others in state.open. From then on OnCreatedBlock raises the target, while
 * OnBreakBlock shortens the list and unlocks the target when it is empty. The state holds indices
 * into the simulator's goal set, so they must be looked up again whenever the goals are replaced.
 */
#include "MatchGame/Mechanics/Difficulty/DynamicGoalUpdate.h"

#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void DynamicGoalUpdate::Initialize() { TieGoals(); }

void DynamicGoalUpdate::TieGoals() {
    state = {};
    const int32_t target = FindGoal(settings.targetBlockGoalVariant);
    for (const auto &other : settings.otherTargetBlockGoalVariantList) {
        // FindGoal returns -1 for a missing definition, so the definition can be dereferenced
        // here. Goals that the level lacks are skipped, and the target doesn't wait for them.
        if (const int32_t goal = FindGoal(other); goal >= 0)
            state.open.push_back({other.goalBlockDefinition->Id(), goal});
    }
    // Can only switch the mechanic off, so a second call doesn't revive one that was disabled
    // before.
    isEnabled =
        isEnabled && simulator->Configuration().gameplay.enableDynamicGoalUpdate && target >= 0 && !state.open.empty();
    if (!isEnabled) {
        state = {};
        return;
    }
    state.targetGoalIndex = target;
    GoalAt(target).lockComplete = true;
}

// TieGoals makes one goal wait until others are complete. It is called again here, as a level delta may have replaced
// the goals since Initialize.
void DynamicGoalUpdate::Finalize(Queue &queue) {
    TieGoals();
    if (IsAtWork())
        queue.Enqueue<UpdateBlockGoalView>(InParallel, UpdateBlockGoalView::UpdateType::CHECKMARK,
                                           state.targetGoalIndex, 0, false);
}

void DynamicGoalUpdate::OnCreatedBlock(BlockModel &block, uint32_t, Queue &queue) {
    const auto &target = settings.targetBlockGoalVariant;
    if (!IsAtWork() || block.name != IdOf(target.goalBlockDefinition))
        return;
    // The view is told only if the goal has accepted the block.
    if (GoalAt(state.targetGoalIndex).Add(block.name, target.targetVariant))
        queue.Enqueue<UpdateBlockGoalView>(InParallel, UpdateBlockGoalView::UpdateType::ADD, state.targetGoalIndex, 1);
}

// Called before the broken block is counted, so a goal that it completes still has a count of 1.
void DynamicGoalUpdate::OnBreakBlock(BreakContext &context, uint32_t, Queue &queue) {
    if (!IsAtWork())
        return;
    // A goal leaves the list with its last block: at a count of 1 it goes, at 2 it stays. A block
    // that isn't completely broken yet doesn't finish it.
    std::erase_if(state.open, [&](const DynamicGoals::Other &other) {
        return other.kind == context.target->name && context.TargetIsCompletelyBroken() &&
               GoalAt(other.goalIndex).count == 1;
    });
    if (!state.open.empty())
        return;
    GoalAt(state.targetGoalIndex).lockComplete = false;
    queue.Enqueue<UpdateBlockGoalView>(InParallel, UpdateBlockGoalView::UpdateType::CHECKMARK, state.targetGoalIndex, 0,
                                       true);
}

int32_t DynamicGoalUpdate::FindGoal(const DynamicGoalUpdateSettings::BlockGoalVariant &wanted) const {
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    if (!goals || !wanted.goalBlockDefinition)
        return -1;
    auto index = static_cast<int32_t>(goals->Goals().size());
    // Runs from the back and ends at -1 if no goal matches, which is also the result for "not
    // found".
    while (--index >= 0) {
        const Ref<BlockDetector> &detector = goals->Goals()[index].blockDetector;
        if (detector && detector->Detect(wanted.goalBlockDefinition->Id(), wanted.targetVariant))
            break;
    }
    return index;
}

// Needs a goal set and a valid index. Indices from FindGoal that aren't negative meet both
// conditions.
BlockGoal &DynamicGoalUpdate::GoalAt(int32_t index) const { return simulator->GetBlockGoalSet()->Goals().at(index); }

bool DynamicGoalUpdate::IsAtWork() const {
    // The index is -1 after TieGoals has failed, and GoalAt must not be called with it.
    return isEnabled && state.targetGoalIndex >= 0 && !simulator->GetBoolData(Simulator::DataKey::GameOver);
}

void DynamicGoalUpdateSettings::BlockGoalVariant::Describe(TypeDescription<BlockGoalVariant> type) {
    type.Fields<&BlockGoalVariant::goalBlockDefinition, &BlockGoalVariant::targetVariant>();
}
void DynamicGoalUpdateSettings::Describe(TypeDescription<DynamicGoalUpdateSettings> type) {
    using Self = DynamicGoalUpdateSettings;
    type.Base<MechanicSettings>().Fields<&Self::targetBlockGoalVariant, &Self::otherTargetBlockGoalVariantList>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<DynamicGoalUpdate>, "MatchGame.DynamicGoalUpdateDefinition")

}
