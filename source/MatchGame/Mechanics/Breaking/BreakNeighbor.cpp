/*
 * Passes the break of a block on to the blocks around it. OnBreakBlock finds the neighbours, and
 * Hit decides for each one whether it reacts: RequirementsFor picks the rules, AcceptsType and
 * MatchColor test them, and the simulator has the last word. A neighbour's break can lead back
 * into OnBreakBlock before the first call has ended, and chain, shared by these calls, keeps them
 * from going in circles. Successful hits set didBreak, which the next Apply reports as a change.
 */
#include "MatchGame/Mechanics/Breaking/BreakNeighbor.h"

#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using Key = Properties::Key;

void BreakNeighbor::Initialize() {
    state = {};
    state.EnhanceRainbows = GameplayModifierHelper::IsModifierEnabled(GameplayModifierType::RainbowEnhancer, Board());
}

bool BreakNeighbor::Apply(Queue &) {
    // Matches are remembered only until the next Apply. After that, the same match id can hit a
    // neighbour again.
    state.seenMatchId.clear();
    return std::exchange(state.didBreak, false);
}

void BreakNeighbor::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (!context.target || !Board().IsOnBoard(*context.target) ||
        !Board().GetBool(*context.target, Key::BreakNeighbors))
        return;
    const Vector2Int center = context.target->GridKey();
    // The outermost call owns the chain and clears it at the end, while nested calls only add to
    // it. If A breaks its neighbour B and B breaks neighbours too, B finds A in the chain and
    // doesn't hit it back.
    const bool isFirst = chain.empty();
    chain.push_back(context.target);
    for (const Vector2Int &offset : BoardModel::neighborOffsets) {
        Vector3Int cubeKey(center + offset, Depth());
        if (!Board().HasKey(cubeKey))
            continue;
        // A tile may redirect hits to another depth.
        const Vector3Int intercepting(cubeKey.XY(), Board().GetIntFromTileModel(cubeKey, Key::InterceptDepth));
        // The redirect counts only if a block lies at that depth. Otherwise the hit stays at the
        // mechanic's own depth.
        if (Board().HasBlockModel(intercepting))
            cubeKey = intercepting;
        BlockModel *neighbor = Board().GetBlockModel(cubeKey);
        if (neighbor && std::find(chain.begin(), chain.end(), neighbor) == chain.end())
            Hit(*neighbor, cubeKey, context, delay, queue);
    }
    if (isFirst)
        chain.clear();
}

void BreakNeighbor::Hit(BlockModel &neighbor, const Vector3Int &cubeKey, const BreakContext &cause, uint32_t delay,
                        Queue &queue) {
    const Requirements *requirements = RequirementsFor(neighbor);
    if (!requirements || !AcceptsType(*requirements, cause))
        return;
    const BlockModel &broken = *cause.target;
    // Empty means that the colours don't fit, -1 that they fit as they are, and any other value is
    // the combo's colour, which the instigator must take on below.
    const std::optional<int32_t> forcedVariant = MatchColor(*requirements, neighbor, cause);
    const BreakNeighborState::Seen seen{neighbor.key, cause.matchId};
    // A negative id belongs to no match and isn't counted. If three blocks of match 7 touch the
    // same neighbour, the first successful hit stores the pair of neighbour and 7, and the later
    // ones stop here.
    const bool countsMatches = requirements->oncePerMatchId && cause.matchId >= 0;
    if (!forcedVariant || (countsMatches && std::find(state.seenMatchId.begin(), state.seenMatchId.end(), seen) !=
                                                state.seenMatchId.end()))
        return;
    // Recolouring comes before the target data is filled in, so the checks that follow see the new
    // colour. The neighbour keeps that colour even if the break is then refused.
    if (requirements->morphToMatchedVariant)
        MorphTo(neighbor, broken);

    BreakContext context;
    context.targetCubeKey = cubeKey;
    context.instigator.Set(&broken);
    context.propertyCheck = Key::Breakable;
    context.neighborPropertyCheck = cause.propertyCheck;
    context.viewIndex = requirements->breakEffectViewIndex;
    context.damage = settings.damage;
    context.skipInstigatorVariantCheck = requirements->skipInstigatorVariantCheck;
    context.matchId = cause.matchId;
    if (requirements->breakEffectViewUseMatchedVariant && broken.HasColor())
        context.effectVariant = broken.VariantIndex();
    const int32_t interceptDepth = Board().GetIntFromTileModel(Vector3Int(cubeKey.XY(), Depth()), Key::InterceptDepth);
    // When colours must match, the hit goes to the tile's intercept depth and uses view index 0. A
    // negative depth, or the mechanic's own, changes nothing.
    if (requirements->variantMustMatch && interceptDepth >= 0 && interceptDepth != Depth()) {
        context.targetCubeKey.z = interceptDepth;
        context.viewIndex = 0;
    }
    if (*forcedVariant != -1)
        context.instigator.ForceVariant(*forcedVariant);

    // The context names only a cell so far. This must run after the depth is final and before
    // CanBreakBlock, and the batch below needs the target that it finds.
    simulator->FillBreakContextTargetData(context);
    if (!simulator->CanBreakBlock(context))
        return;
    Queue &batch = simulator->NewQueue(Queue::Order::Parallel);
    batch.MarkAsBatch(CommandBatchManager::BatchType::BREAK_NEIGHBOR,
                      {broken.CubeHashKey(), context.target->CubeHashKey()});
    queue.Enqueue(batch, InSeries);
    simulator->BreakBlock(context, delay, queue);
    // Set only once the break has gone ahead, so a refused hit neither reports a change nor uses
    // up the match id.
    state.didBreak = true;
    if (countsMatches)
        state.seenMatchId.push_back(seen);
}

// Searches from the most specific rules to the most general: modifiers on the block, then its kind
// and HP, then the usual neighbours. The first entry that fits wins, so the order within the
// settings matters. Null means that the block doesn't react to breaks beside it.
const BreakNeighborSettings::Requirements *BreakNeighbor::RequirementsFor(const BlockModel &neighbor) const {
    for (const BreakNeighborSettings::AffectedModifier &affected : settings.affectedModifiers) {
        if (affected.modifierDefinition && neighbor.HasModifier(affected.modifierDefinition->Id()) &&
            (!affected.affectedBlocksOnly || ContainsName(affected.affectedBlocks, neighbor.name)))
            return &affected.requirements;
    }
    const int32_t hp = neighbor.GetHp(true);
    // An entry without a block fits every kind. Because HP is tested too, several entries for one
    // block can give it different rules as it loses HP.
    for (const BreakNeighborSettings::AffectedNeighbor &affected : settings.affectedNeighbors) {
        if ((!affected.blockDefinition || affected.blockDefinition->Id() == neighbor.name) &&
            affected.requirements.AcceptsHp(hp))
            return &affected.requirements;
    }
    // An entry here can name either a block or a modifier that the block carries.
    const bool isUsual = std::ranges::any_of(settings.usualNeighbors, [&](const Ref<NamedAsset> &usual) {
        return usual && (usual->Id() == neighbor.name || neighbor.HasModifier(usual->Id()));
    });
    return isUsual ? &settings.usualRequirements : nullptr;
}

bool BreakNeighbor::AcceptsType(const Requirements &requirements, const BreakContext &context) const {
    const bool isSpecial = context.type == BreakContext::Type::Special;
    if (isSpecial && !requirements.allowSpecialType)
        return false;
    // Types other than Normal and Special, such as Combo, pass without a further test. Normal
    // breaks, and special ones that are allowed, go on to the question of whether a match is
    // required.
    if (!isSpecial && context.type != BreakContext::Type::Normal)
        return true;
    return state.EnhanceRainbows
               ? requirements.AllowMatchless(context.instigator.name, context.secondaryInstigator.name)
               : !requirements.matchRequired;
}

// Even where a match is required, a listed instigator may do without one, unless the secondary
// instigator has the same name. A listed block combined with another of its kind is therefore
// refused, but combined with a different one it is accepted.
bool BreakNeighborSettings::Requirements::AllowMatchless(NameId instigator, NameId secondaryInstigator) const {
    return !matchRequired || (instigator != secondaryInstigator && ContainsName(matchlessInstigators, instigator));
}

std::optional<int32_t> BreakNeighbor::MatchColor(const Requirements &requirements, const BlockModel &neighbor,
                                                 const BreakContext &context) const {
    if (!requirements.variantMustMatch || neighbor.MatchesVariant(*context.target))
        return -1;
    // A neighbour can have several variants, and one in the combo's colour is enough. For a
    // neighbour with colours 1 and 4, a combo of colour 4 returns 4 if the requirements allow it,
    // although the broken block itself doesn't match.
    const bool hasComboColor =
        std::any_of(neighbor.variants.begin(), neighbor.variants.end(), [&](const Variant &variant) {
            return variant.HasColor() && variant.index == context.comboVariantIndex;
        });
    if (requirements.allowComboBlockAsMatchingVariant && context.type == BreakContext::Type::Combo && hasComboColor)
        return context.comboVariantIndex;
    return std::nullopt;
}

void BreakNeighbor::MorphTo(BlockModel &neighbor, const BlockModel &broken) const {
    // Both blocks need a colour, and equal colours are left alone. Only the neighbour's first
    // variant is changed.
    if (neighbor.HasColor() && broken.HasColor() && neighbor.VariantIndex() != broken.VariantIndex())
        SetColor(Board(), neighbor, neighbor.variants[0], broken.VariantIndex());
}

void BreakNeighborSettings::Requirements::Describe(TypeDescription<Requirements> type) {
    using Self = Requirements;
    type.Fields<&Self::matchRequired, &Self::variantMustMatch, &Self::allowComboBlockAsMatchingVariant,
                &Self::oncePerMatchId, &Self::skipInstigatorVariantCheck, &Self::morphToMatchedVariant,
                &Self::allowSpecialType, &Self::breakEffectViewIndex, &Self::breakEffectViewUseMatchedVariant,
                &Self::hpRequirementMin, &Self::hpRequirementMax, &Self::matchlessInstigators>();
}

void BreakNeighborSettings::AffectedNeighbor::Describe(TypeDescription<AffectedNeighbor> type) {
    type.Fields<&AffectedNeighbor::blockDefinition, &AffectedNeighbor::requirements>();
}

void BreakNeighborSettings::AffectedModifier::Describe(TypeDescription<AffectedModifier> type) {
    using Self = AffectedModifier;
    type.Fields<&Self::modifierDefinition, &Self::requirements, &Self::affectedBlocksOnly, &Self::affectedBlocks>();
}

void BreakNeighborSettings::Describe(TypeDescription<BreakNeighborSettings> type) {
    using Self = BreakNeighborSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::affectedNeighbors, &Self::affectedModifiers, &Self::usualNeighbors, &Self::usualRequirements,
                &Self::damage>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<BreakNeighbor>, "MatchGame.BreakNeighborDefinition")

}
