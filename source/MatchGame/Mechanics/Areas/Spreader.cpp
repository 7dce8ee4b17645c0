/*
 * Grows a block or a modifier into neighbouring cells, at most one for each call of Apply. The
 * spreaders on the board are tried in random order until SpawnSpreader succeeds for one of them.
 * It filters the neighbours through IsValidTarget, ranks them with PriorityOf, and then replaces
 * the chosen block or adds the modifier to it. Which of the two happens depends on the settings
 * alone, and the modes exclude each other.
 */
#include "MatchGame/Mechanics/Areas/Spreader.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Effects/BlockChangeEffects.h"
#include "MatchGame/Mechanics/Areas/Liquid.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void Spreader::OnBreakBlock(BreakContext &context, uint32_t, Queue &) {
    // Any hit counts, even one that leaves the spreader standing.
    if (context.target && IsSpreader(*context.target) && !simulator->GetBoolData(Simulator::DataKey::GameOver))
        state.hasBroken = true;
}

bool Spreader::IsSpreader(const BlockModel &block) const {
    if (IsBlockSpreader())
        return block.name == settings.spreaderBlock->Id();
    return !block.modifiers.empty() && IsModifierSpreader() && block.HasModifier(settings.spreaderModifier->Id());
}

bool Spreader::Apply(Queue &queue) {
    // The exchange clears the flag, so however many hits there were, they hold back a single step.
    // After the game is over, the flag isn't touched.
    if (simulator->GetBoolData(Simulator::DataKey::GameOver) || std::exchange(state.hasBroken, false))
        return false;
    activeSpreaders.clear();
    if (IsBlockSpreader())
        Board().GetBlocksWithName(settings.spreaderBlock->Id(), activeSpreaders);
    else if (IsModifierSpreader())
        Board().GetBlocksWithModifier(settings.spreaderModifier->Id(), activeSpreaders);
    if (activeSpreaders.empty())
        return false;
    // The optional also remembers a null result, so the lookup runs once. It must be filled before
    // SpawnSpreader, since IsValidTarget dereferences it unchecked.
    if (!liquidMechanic)
        liquidMechanic = settings.doNotSpreadInLiquid ? simulator->GetMechanic<Liquid>() : nullptr;
    ShuffleList(activeSpreaders, Board().random);
    // Stops at the first spreader that grows; those that are blocked or have no valid neighbour
    // are passed over.
    return std::ranges::any_of(activeSpreaders, [&](BlockModel *spreader) { return SpawnSpreader(*spreader, queue); });
}

bool Spreader::SpawnSpreader(BlockModel &spreader, Queue &queue) {
    if (Board().GetBool(spreader, Properties::Key::IsBlocked))
        return false;
    candidates.clear();
    Board().GetNeighbors(spreader, candidates, [&](BlockModel &neighbor) { return IsValidTarget(neighbor); });
    if (candidates.empty())
        return false;
    ShuffleList(candidates, Board().random);
    // The first of equal maxima is taken, so the shuffle above decides ties. With priorities 0, 5
    // and 5, either 5 may win, but never the 0.
    const BlockModel &target =
        **std::ranges::max_element(candidates, {}, [&](const BlockModel *block) { return PriorityOf(*block); });

    // Copied while the target still holds the cell, which is about to get another block.
    const Vector3Int cubeKey = target.cubeKey;
    if (IsModifierSpreader()) {
        settings.addModifierEffect->Apply(*simulator, cubeKey, queue, {});
        return true;
    }
    // The new block takes over the variant of the spreader from which it grew.
    BlockModel &grown = settings.spreaderBlock->CreateModel(spreader.VariantIndex(), Board());
    Board().SetBlockModel(cubeKey, &grown);
    simulator->AddProtectedBlockKey(grown, false, false);
    queue.Enqueue<MorphBlock>(InSeries, target, grown,
                              MorphBlock::Options{.animIn = settings.anim.Get(), .waitForAnimComplete = true}, 0u);
    return true;
}

bool Spreader::IsValidTarget(BlockModel &block) const {
    using Key = Properties::Key;
    const int32_t interceptDepth = Board().GetIntFromTileModel(block.cubeKey, Key::InterceptDepth, true);
    const BlockModel *interceptor = Board().TryGetBlockModel(Vector3Int(block.GridKey(), interceptDepth));
    // A forbidden block at the tile's intercept depth protects the whole cell, whatever kind the
    // neighbour itself is. This comes before enabledList, so disabledList wins if a kind is in
    // both.
    if ((interceptor && ContainsName(settings.disabledList, interceptor->name)) ||
        ContainsName(settings.disabledList, block.name))
        return false;
    if (*liquidMechanic && (*liquidMechanic)->UnderLiquid(&Board().GetTileModel(block)))
        return false;
    // In modifier mode, a block that already has a modifier can't take another.
    if (Board().GetBool(block, Key::IsBlocked) || (IsModifierSpreader() && Board().GetBool(block, Key::HasModifier)))
        return false;
    return ContainsName(settings.enabledList, block.name) || Board().GetBool(block, Key::BreakNeighbors);
}

int32_t Spreader::PriorityOf(const BlockModel &block) const {
    int32_t priority = 0;
    for (const SpreaderPriority &entry : settings.priorities) {
        // The last matching entry counts: a kind listed with 3 and later with 1 has 1. A negative
        // priority ranks below kinds that aren't listed.
        if (IdOf(entry.block) == block.name)
            priority = entry.priority;
    }
    return priority;
}

void SpreaderPriority::Describe(TypeDescription<SpreaderPriority> type) {
    type.Fields<&SpreaderPriority::block, &SpreaderPriority::priority>();
}

void SpreaderSettings::Describe(TypeDescription<SpreaderSettings> type) {
    using Self = SpreaderSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::spreaderBlock, &Self::spreaderModifier, &Self::addModifierEffect, &Self::anim, &Self::priorities,
                &Self::enabledList, &Self::disabledList, &Self::doNotSpreadInLiquid>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<Spreader>, "MatchGame.SpreaderDefinition")

}
