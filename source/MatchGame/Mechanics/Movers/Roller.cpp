/*
 * Shared steps for mechanics that move blocks over the board cell by cell: taking portals, finding
 * what stands in the way, bumping into it and breaking the roller in the end. PairPortals() fills
 * state.portalEnds, and the other portal methods find nothing until it has run. The entries hold
 * block ids, which are looked up on the board at each use. A block enters an end along the
 * direction that the end faces, and leaves the other end against the direction that one faces.
 */
#include "MatchGame/Mechanics/Movers/Roller.h"

#include "MatchGame/Board/PortalKey.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

Vector2Int Roller::GetDirectionalStep(Directions::Key direction) {
    return Directions::GetVector(Directions::IsSide(direction) ? direction : Directions::Key::N);
}

void Roller::Animate(const BlockModel &block, const Animations &animations, Directions::Key direction, uint32_t delay,
                     Queue &queue) {
    // Directions count from 1 and the animations from 0, so the key with value 1 plays entry 0. A
    // value of 0 gives -1, which the range check drops.
    const int index = static_cast<int>(direction) - 1;
    if (IsInside(index, static_cast<int>(animations.size())))
        queue.Enqueue<AnimateBlock>(InParallel, block, delay, animations[index].Get(), false);
}

// --- Portals ---

void Roller::PairPortals() {
    const auto blocksOf = [&](const std::vector<Ref<BlockDefinition>> &kinds) {
        Blocks blocks;
        for (const Ref<BlockDefinition> &kind : kinds)
            Board().GetBlocksWithName(IdOf(kind), blocks);
        return blocks;
    };
    const auto keyOf = [](const BlockModel *block) { return PortalKey(*block); };
    state.portalEnds.clear();
    const Blocks outlets = blocksOf(settings.portalOutletDefinitions);
    for (const BlockModel *inlet : blocksOf(settings.portalInletDefinitions)) {
        const auto outlet = std::ranges::find(outlets, keyOf(inlet), keyOf);
        // The search gives the first outlet with the key, even if it is taken. With two inlets and
        // two outlets of one key, the second inlet finds the first outlet again and stays
        // unpaired.
        if (outlet == outlets.end() || PortalEndAt((*outlet)->GridKey()))
            continue;
        // Each pair is entered twice with the ids swapped, so that it can be looked up from either
        // cell.
        state.portalEnds.push_back({inlet->GridKey(), inlet->Id(), (*outlet)->Id()});
        state.portalEnds.push_back({(*outlet)->GridKey(), (*outlet)->Id(), inlet->Id()});
    }
}

const RollerState::PortalEnd *Roller::PortalEndAt(const Vector2Int &gridKey) const {
    const auto end = std::ranges::find(state.portalEnds, gridKey, &RollerState::PortalEnd::gridKey);
    return end != state.portalEnds.end() ? &*end : nullptr;
}

// The end's block must still be on the board. A Direction outside the range of the keys becomes
// None.
Directions::Key Roller::FacingOf(const RollerState::PortalEnd &end) const {
    const int32_t facing = Board().GetInt(*Board().Find(end.own), Properties::Key::Direction);
    return IsInside(facing, static_cast<int>(Directions::End) + 1) ? Directions::Key(facing) : Directions::Key::None;
}

const BlockModel *Roller::OnPortal(const BlockModel &block, Directions::Key direction) const {
    const RollerState::PortalEnd *end = PortalEndAt(block.GridKey());
    return end && FacingOf(*end) == direction ? Board().Find(end->other) : nullptr;
}

// Out of an end that faces south, for example, the roller goes on to the north.
Directions::Key Roller::UpdateDirectionFromPortal(const BlockModel &block) const {
    const RollerState::PortalEnd *end = PortalEndAt(block.GridKey());
    return end ? Directions::GetOpposite(FacingOf(*end)) : Directions::Key::None;
}

void Roller::AnimatePortal(const BlockModel &block, uint32_t delay, Queue &queue) const {
    if (const RollerState::PortalEnd *end = PortalEndAt(block.GridKey())) {
        for (const BlockId id : {end->other, end->own})
            queue.Enqueue<MatchGame::AnimatePortal>(InParallel, *Board().Find(id), delay);
    }
}

// --- Obstacles, and the end of a roll ---

BlockModel *Roller::BlockInTheWay(const Vector2Int &gridKey, int depth) const {
    const Vector3Int cubeKey(gridKey, depth);
    const int32_t interceptDepth = Board().GetIntFromTileModel(cubeKey, Properties::Key::InterceptDepth);
    BlockModel *intercepting = Board().TryGetBlockModel(Vector3Int(gridKey, interceptDepth));
    return intercepting ? intercepting : Board().TryGetBlockModel(cubeKey);
}

// Aims at the obstacle through its cube key, while BreakForGood() aims at the block itself.
BreakContext Roller::BumpOf(const BlockModel &roller, const BlockModel &obstacle) const {
    BreakContext context;
    context.targetCubeKey = obstacle.cubeKey;
    context.instigator.Set(&roller);
    context.propertyCheck = Properties::Key::Breakable;
    context.damage = settings.damage;
    return context;
}

void Roller::BreakForGood(BlockModel &roller, uint32_t delay, Queue &queue) {
    roller.SetOverrideBreakAction(true, settings.breakAction.Get());
    BreakContext context;
    context.target = &roller;
    // As much damage as the roller has hit points, so that one hit is enough.
    context.damage = roller.GetHp(true);
    // The clip's duration is in seconds, delays are in milliseconds: with 0.5 s and a delay of
    // 200, the roller breaks at 700. Without a clip it breaks at `delay`.
    const float seconds = settings.bonkDurationClip ? simulator->Services().DurationOf(*settings.bonkDurationClip) : 0;
    simulator->TryBreakBlock(context, delay + static_cast<uint32_t>(seconds * 1000), queue);
}

void RollerSettings::Describe(TypeDescription<RollerSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&RollerSettings::damage, &RollerSettings::doNotHit, &RollerSettings::breakAction,
                &RollerSettings::portalInletDefinitions, &RollerSettings::portalOutletDefinitions,
                &RollerSettings::blockTween, &RollerSettings::moveAnims, &RollerSettings::breakAnims,
                &RollerSettings::bonkDurationClip>();
}

}
