/*
 * Keeps display cases filled and wears them down. OnDirtyBoard lists the cases by id, OnBreakBlock
 * records between steps which of them lost their content, and Apply then refills and hits each
 * case in turn. A case and its content share a grid cell at different depths, the content lying at
 * the depth of this mechanic. Depending on breakWhenBlockInsideBroken, a hit is triggered by the
 * recorded loss of content or by a successful refill.
 */
#include "MatchGame/Mechanics/Areas/DisplayCase.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void DisplayCase::OnDirtyBoard() {
    // Resets the whole state, so content breaks noted but not yet handled are dropped together
    // with the old list.
    state = {};
    for (const Ref<BlockDefinition> &kind : settings.displayCases) {
        for (const BlockModel *displayCase : Board().GetBlocksWithName(IdOf(kind)))
            state.activeDisplayCases.push_back(displayCase->Id());
    }
    isEnabled = !state.activeDisplayCases.empty();
}

// Compares grid keys without depth, so a block matches the case above or below it. If several
// listed cases share the cell, the last one wins. Listed ids are expected to be found on the
// board.
BlockModel *DisplayCase::CaseAt(const Vector2Int &gridKey) const {
    BlockModel *found = nullptr;
    for (const BlockId id : state.activeDisplayCases) {
        if (Board().Find(id)->GridKey() == gridKey)
            found = Board().Find(id);
    }
    return found;
}

// --- Noticing breaks ---

void DisplayCase::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    // Damage other than 0 counts only if it breaks the target completely, so a block that survives
    // a hit doesn't wear its case. A damage of 0 skips that test.
    BlockModel *displayCase = isEnabled && context.target ? CaseAt(context.target->GridKey()) : nullptr;
    if (!displayCase || simulator->GetBoolData(Simulator::DataKey::GameOver) ||
        (context.damage != 0 && !context.TargetIsCompletelyBroken()))
        return;
    // A broken case leaves the list here, which can happen while Apply is still going through its
    // cases. This is why Apply walks a copy.
    if (context.target == displayCase)
        std::erase(state.activeDisplayCases, displayCase->Id());
    else if (settings.breakWhenBlockInsideBroken)
        NoteContentBreak(*displayCase, *context.target);
    // Reached for both a broken case and a break inside one, whether or not the break was noted.
    if (simulator->Configuration().gameplay.enableDisplayCaseHitBounce)
        queue.Enqueue<AnimateBlock>(InParallel, *displayCase, delay, settings.animHitBounce.Get(), false);
}

void DisplayCase::NoteContentBreak(BlockModel &displayCase, const BlockModel &target) {
    // The content cell may already be empty or may still hold the broken block, and both count. If
    // another block lies there, the case has content and isn't noted. A case is noted once at
    // most, so several breaks before the next step cause one hit.
    const BlockModel *content = Board().TryGetBlockModel(ContentKey(displayCase));
    if (target.Depth() == Depth() && Board().GetBool(displayCase, Properties::Key::Breakable) &&
        !IsContentGone(displayCase) && (!content || content == &target))
        state.allowDisplayCaseBreak.push_back(displayCase.key);
}

bool DisplayCase::IsContentGone(const BlockModel &displayCase) const {
    return std::ranges::count(state.allowDisplayCaseBreak, displayCase.key) > 0;
}

// --- Hits and refills ---

bool DisplayCase::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    // Collects the commands of all cases, to be added to `queue` as one group after the loop.
    Queue &together = simulator->NewQueue(Queue::Order::Parallel);
    bool changed = false;
    // Goes through the cases in reverse order of the list.
    visited.assign(state.activeDisplayCases.rbegin(), state.activeDisplayCases.rend());
    for (const BlockId id : visited)
        changed |= Step(*Board().Find(id), together, queue);
    // Cleared only after all cases have had their step, as Step reads the notes. A note that led
    // to no hit doesn't last until the next step.
    state.allowDisplayCaseBreak.clear();
    if (!together.IsEmpty())
        queue.Enqueue(together, InSeries);
    return changed;
}

bool DisplayCase::Step(BlockModel &displayCase, Queue &together, Queue &queue) {
    constexpr BlockDataField::Key active = BlockDataField::Key::Active;
    // A case without the Active field counts as active. The board check covers a case that has
    // gone since the list was copied.
    if (!Board().IsOnBoard(displayCase) ||
        (displayCase.HasDataField(active, true) && displayCase.GetDataField(active, true) == 0))
        return false;
    const bool isBreakable = Board().GetBool(displayCase, Properties::Key::Breakable) &&
                             (!settings.breakWhenBlockInsideBroken || IsContentGone(displayCase));
    // Worked out before the refill and the hit, because both depend on it. With damage 1, a case
    // with 2 HP is refilled and hit; at 1 HP, 1 >= 1 makes the hit final, and a new block appears
    // only if spawnOnFinalBreak is set.
    const bool isFinal = isBreakable && settings.damage >= displayCase.GetHp(true);
    const bool refilled = (settings.spawnOnFinalBreak || !isFinal) && Refill(displayCase, together);
    // When breaks of the content drive the hits, the case is hit even if the refill failed.
    // Otherwise a hit needs a refill.
    const bool isHit = isBreakable && (refilled || settings.breakWhenBlockInsideBroken);
    // Hit stands before `refilled`, since || would skip it after a successful refill if the order
    // were reversed.
    return (isHit && Hit(displayCase, isFinal, together, queue)) || refilled;
}

bool DisplayCase::Refill(const BlockModel &displayCase, Queue &together) {
    const Vector3Int cubeKey = ContentKey(displayCase);
    // Does nothing if the board has no such cell or the cell is still occupied, so existing
    // content is never overwritten.
    if (!Board().HasKey(cubeKey) || Board().GetBlockModel(cubeKey, true))
        return false;
    // The case's key is passed as the owner of the factory. Having no factory, or one that creates
    // nothing, leaves the cell empty and counts as no change.
    BlockModelFactory *factory =
        Board().GetBlockModelFactory(FactoryOf(displayCase), {FactoryOwner::Kind::Block, displayCase.key});
    BlockModel *content = factory ? factory->Create() : nullptr;
    if (!content)
        return false;
    Board().SetBlockModel(cubeKey, content);
    simulator->AddProtectedBlockKey(*content, false, false);
    simulator->ShowCreatedBlock(*content, together, InSeries,
                                {.animTrigger = settings.animScaleIn.Get(), .waitForAnimComplete = true});
    // The effect is placed at the case and takes its size, not those of the new content.
    if (simulator->Configuration().effects.enableDisplayCaseSpawnEffect)
        together.Enqueue<ShowBlockEffectView>(InSeries, 0u, settings.displayCaseBlockDefinition.Get(),
                                              displayCase.cubeKey, displayCase.GridSize(), -1);
    return true;
}

const BlockModelFactoryDefinition *DisplayCase::FactoryOf(const BlockModel &displayCase) const {
    const auto *config = Board().TryGetDefinitionOfType<FactoriesConfigDefinition>();
    const int32_t index = displayCase.GetDataField(BlockDataField::Key::FactoryId, true);
    // The index must lie inside the list and its entry must be set. With three factories, 0 to 2
    // can be used, while 3 or an empty entry falls back to the colour factory.
    const bool hasOwn =
        config && IsInside(index, static_cast<int>(config->factories.size())) && config->factories[index];
    return hasOwn ? config->factories[index].Get() : Board().ColorFactoryDefinition();
}

bool DisplayCase::Hit(BlockModel &displayCase, bool isFinal, Queue &together, Queue &queue) {
    BreakContext context;
    context.target = &displayCase;
    context.propertyCheck = Properties::Key::Breakable;
    context.damage = settings.damage;
    // The break can be refused; then no final effect is shown and the hit counts as no change.
    if (!simulator->TryBreakBlock(context, 0, together))
        return false;
    if (isFinal && settings.finalBreakEffect)
        queue.Enqueue<ShowEffectorView>(
            InSeries, settings.finalBreakEffect.Get(), displayCase.VariantIndex(), displayCase.cubeKey, 0u,
            ShowEffectorView::Options{.offset = BoardModel::GridSizeCenterOffset(displayCase.GridSize())});
    return true;
}

void DisplayCaseSettings::Describe(TypeDescription<DisplayCaseSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&DisplayCaseSettings::displayCaseBlockDefinition, &DisplayCaseSettings::displayCases,
                &DisplayCaseSettings::damage, &DisplayCaseSettings::spawnOnFinalBreak,
                &DisplayCaseSettings::breakWhenBlockInsideBroken, &DisplayCaseSettings::animScaleIn,
                &DisplayCaseSettings::finalBreakEffect, &DisplayCaseSettings::animHitBounce>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<DisplayCase>, "MatchGame.DisplayCaseDefinition")

}
