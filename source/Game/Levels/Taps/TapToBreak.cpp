/*
 * Turns a tap into a hit on one block. Apply checks the input, lets FindTarget pick the block, and
 * counts a move only after the simulator has accepted the hit.
 */
#include "Game/Levels/Taps/TapToBreak.h"

#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

bool TapToBreak::Apply(Queue &queue) {
    const DualVector2 *cells = InputValue();
    if (!cells || cells->vector0 != cells->vector1)
        return false;
    BlockModel *target = FindTarget(cells->vector0);
    // Cleared before the target is checked, so a refused tap is used up as well. A real swap has
    // returned earlier and stays.
    input->Clear();
    if (!target)
        return false;

    BreakContext context;
    context.target = target;
    context.recreateBlock = false;
    context.propertyCheck = Properties::Key::BreakableTap;
    // If GetHp gives 3, the views appear only with CollectGoalEachStack; if it gives 1, they
    // appear anyway.
    context.showTemplateBreakView = context.showEffectView =
        target->GetHp(true) < 2 || Board().GetBool(*target, Properties::Key::CollectGoalEachStack);
    if (!simulator->TryBreakBlock(context, 0, queue))
        return false;
    // Asked after the hit, since IsBroken must reflect its result.
    if (settings.animHit && !target->IsBroken())
        queue.Enqueue<AnimateBlock>(InSeries, *target, 0u, settings.animHit.Get(), true);
    simulator->IncrementMove(queue);
    return true;
}

BlockModel *TapToBreak::FindTarget(const Vector2Int &cell) const {
    const auto shields = [&](const Ref<BoardDepthId> &blocking) {
        // A depth without a block shields nothing.
        BlockModel *block = Board().TryGetBlockModel({cell, DepthOf(blocking)});
        return block && !Board().GetBool(*block, Properties::Key::BreakableTap);
    };
    BlockModel *target = Board().TryGetBlockModel({cell, Depth()});
    const bool isTappable = target && Board().GetBool(*target, Properties::Key::BreakableTap) && !target->HasModifier();
    return isTappable && std::ranges::none_of(settings.blockingDepths, shields) ? target : nullptr;
}

void TapToBreakSettings::Describe(TypeDescription<TapToBreakSettings> type) {
    type.Base<MechanicSettings>().Fields<&TapToBreakSettings::blockingDepths, &TapToBreakSettings::animHit>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<TapToBreak>, "Tarrowby.TapToBreakDefinition")

}
