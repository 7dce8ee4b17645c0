/*
 * Small steps that a level's list of mechanics can place within a turn. Four of them do
 * bookkeeping on the simulator or the board and return false. BreakBlock instead turns a tapped
 * position into a hit and returns whether something broke.
 */
#include "MatchGame/Mechanics/Turn/TurnMechanics.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool MoveComplete::Apply(Queue &queue) {
    simulator->InvokeOnMoveComplete();
    return false;
}

bool ReduceComplete::Apply(Queue &queue) {
    simulator->ClearProtectedBlockKeys(BreakCadence::OncePerReduce);
    return false;
}

bool SpawnInterval::Apply(Queue &queue) {
    Board().spawningState.intervalCounter++;
    return false;
}

bool IncrementCascades::Apply(Queue &queue) {
    simulator->TryIncrementCascades(queue);
    return false;
}

// Runs the list while the board is being finalized. The qualified call goes straight to the base
// class's Apply, and its result is dropped.
void ApplyAtStart::Finalize(Queue &) { MechanicList::Apply(simulator->CountingQueue()); }

bool Mechanics::BreakBlock::Apply(Queue &queue) {
    const Vector2Int *tapped = InputValue();
    if (!tapped)
        return false;
    BreakContext context;
    // The tap gives only x and y; the mechanic's own depth completes the key.
    context.targetCubeKey = Vector3Int(*tapped, Depth());
    context.propertyCheck = Properties::Key::Breakable;
    context.viewIndex = settings.effectViewIndex;
    context.damage = settings.damage;
    const bool broken = simulator->TryBreakBlock(context, 0, queue);
    // Uses up the tap even if nothing broke, so that it doesn't hit again the next time. The
    // position was copied into the context before this.
    input->Clear();
    return broken;
}

void Mechanics::BreakBlockSettings::Describe(TypeDescription<BreakBlockSettings> type) {
    type.Base<MechanicSettings>().Fields<&BreakBlockSettings::effectViewIndex, &BreakBlockSettings::damage>();
}

DESCRIBED_TYPE(MechanicDefinitionOf<MoveComplete>, "MatchGame.MoveCompleteDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<ReduceComplete>, "MatchGame.ReduceCompleteDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<SpawnInterval>, "MatchGame.SpawnIntervalDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<IncrementCascades>, "MatchGame.IncrementCascadesDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<ApplyAtStart>, "MatchGame.ApplyAtStartDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<Mechanics::BreakBlock>, "MatchGame.BreakBlockDefinition")

}
