/*
 * Lets a block that lies on a target hit it, and then destroys the upper block. OnDirtyBoard lists
 * the targets by id, and Apply goes through that list, asks GetTopBlock for a fitting block above
 * each one and passes the pair to Hit. Ids are looked up again at each turn of the loop, because
 * earlier breaks may have removed a target.
 */
#include "MatchGame/Mechanics/Breaking/BreakFromTop.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BreakFromTop::OnDirtyBoard() {
    state.activeTargets.clear();
    for (const BlockModel *block : Board().GetBlocksWithName(IdOf(settings.blockDefinition)))
        state.activeTargets.push_back(block->Id());
    isEnabled = !state.activeTargets.empty();
}

bool BreakFromTop::Apply(Queue &queue) {
    simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    Queue &work = simulator->NewQueue(Queue::Order::Parallel);
    bool changed = false;
    // Runs backwards, so that removing the current entry doesn't make the loop skip one. If the
    // breaks at index 2 leave a single entry, i is lowered to 1 and the loop goes on with index 0.
    for (size_t i = state.activeTargets.size(); i-- > 0;) {
        BlockModel *target = Board().Find(state.activeTargets[i]);
        BlockModel *top = target && Board().IsOnBoard(*target) ? GetTopBlock(*target) : nullptr;
        if (!top)
            continue;
        changed |= Hit(*target, *top, work);
        // A target that survives stays on the list and can be hit again by the next Apply.
        if (target->IsBroken())
            std::erase(state.activeTargets, target->Id());
        // The breaks may have taken other blocks off the list.
        i = std::min(i, state.activeTargets.size());
    }
    if (!work.IsEmpty())
        queue.Enqueue(work, InParallel);
    return changed;
}

bool BreakFromTop::Hit(BlockModel &target, BlockModel &top, Queue &queue) {
    BreakContext context;
    context.target = &target;
    context.instigator.Set(&top);
    context.propertyCheck = Properties::Key::Breakable;
    context.viewIndex = settings.breakEffectViewIndex;
    context.damage = settings.damage;
    const bool isHit = simulator->TryBreakBlock(context, 0, queue);
    // Starts afresh, so that the instigator and view index of the first hit don't carry over to
    // the top block.
    context = {};
    context.target = &top;
    context.propertyCheck = Properties::Key::Breakable;
    // Damage equal to its whole HP: a top block with 3 HP takes 3 at once.
    context.damage = top.GetHp(true);
    // The call must stand before isHit. The other way round, a successful first hit would skip it
    // and leave the top block in place.
    return simulator->TryBreakBlock(context, 0, queue) || isHit;
}

BlockModel *BreakFromTop::GetTopBlock(const BlockModel &target) const {
    // Up is against gravity. For S, both branches give N.
    const Directions::Key up =
        Directions::IsSide(settings.gravity) ? Directions::GetOpposite(settings.gravity) : Directions::Key::N;
    const Vector3Int topKey = target.cubeKey + Directions::GetVector(up);
    auto hasGravity = [&](const Vector3Int &cubeKey) {
        const TileModel *tile = Board().TryGetTileModel(cubeKey.XY());
        return tile && tile->currentGravity == settings.gravity;
    };
    // Both cells need the set gravity, so nothing happens across the border to an area where
    // blocks fall another way.
    if (!Board().HasKey(topKey) || !hasGravity(topKey) || !hasGravity(target.cubeKey))
        return nullptr;
    BlockModel *top = Board().GetBlockModel(topKey);
    const bool fits = top && Board().GetBool(*top, settings.checkProperty) &&
                      (!settings.variantMustMatch || target.MatchesVariant(*top));
    return fits ? top : nullptr;
}

void BreakFromTopSettings::Describe(TypeDescription<BreakFromTopSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&BreakFromTopSettings::blockDefinition, &BreakFromTopSettings::checkProperty,
                &BreakFromTopSettings::gravity, &BreakFromTopSettings::variantMustMatch,
                &BreakFromTopSettings::breakEffectViewIndex, &BreakFromTopSettings::damage>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakFromTop>, "MatchGame.BreakFromTopDefinition")

}
