/*
 * Decides whether a hit may break a block, carries out the break, and keeps the lists that limit
 * repeated hits. TryBreakBlock is the full path: it completes the context, asks CanBreakBlock, and
 * then lets BreakBlock run the break action and add the score. The protection lists hold keys made
 * of a cell offset within the block in x and y and the block key in z. They are filled by the
 * AddProtected methods, read during the check and emptied per cadence. Breaks can also wait as
 * contexts in deferredBreak, which is read from the front.
 */
#include "MatchGame/Simulator/Simulator.h"

#include "MatchGame/Effects/BreakActionDefinition.h"

// How blocks are broken, and protected from being broken too often.
namespace MatchGame {

using Key = Properties::Key;

namespace {

bool Contains(const std::vector<Vector3Int> &keys, const Vector3Int &key) {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}
// Ignores the cell offset, so one protected cell is enough for the whole block to match.
bool ContainsBlock(const std::vector<Vector3Int> &keys, int32_t blockKey) {
    return std::any_of(keys.begin(), keys.end(), [&](const Vector3Int &key) { return key.z == blockKey; });
}

}

// A cadence other than the three below leaves the cadence lists alone, but the break tag is still
// added if asked for. With allowMulti, a cascade key also goes into multiBreak, which is what lets
// IsProtected make its exception for combos.
void Simulator::AddProtectedBlockKey(BlockModel &block, bool allowMulti, bool breakTag, const Vector2Int &offset) {
    const auto cadence = static_cast<BreakCadence>(board->GetInt(block, Key::BreakCadence));
    auto add = [&](const Vector2Int &cell) {
        const Vector3Int key(cell, block.key);
        if (breakTag)
            AddProtectedBreakTag(key);
        if (cadence == BreakCadence::OncePerTurn)
            protection.turn.push_back(key);
        else if (cadence == BreakCadence::OncePerReduce)
            protection.reduce.push_back(key);
        else if (cadence == BreakCadence::OncePerCascade) {
            protection.cascade.push_back(key);
            if (allowMulti)
                protection.multiBreak.push_back(key);
        }
    };
    // Such a block is protected only at the cell that was hit, so its other cells can still be
    // hit. Any other block is protected at all its cells at once, and offset is ignored.
    if (board->GetBool(block, Key::BreakAtEveryGridPos))
        return add(offset);
    for (const Vector2Int &cell : GridCells(block.GridSize()))
        add(cell);
}

// These entries are laid out differently: the target's key is in x, the instigator's in y and the
// instigator type in z. Searches by key.z, as in ContainsBlock, therefore don't work on this list.
// The context must have a target.
void Simulator::AddProtectedBlockKeyInstigator(const BreakContext &context) {
    protection.instigator.push_back(
        {context.target->key, context.instigator.blockModelKey, static_cast<int32_t>(context.instigatorType)});
}

// Matches by block key alone, so the entries of all cells go, whatever their offset. The event is
// raised even if nothing was removed.
void Simulator::RemoveProtectedBlockKey(BlockModel &block) {
    for (ProtectedKeys *keys :
         {&protection.breakTag, &protection.cascade, &protection.reduce, &protection.turn, &protection.multiBreak})
        std::erase_if(*keys, [&](const Vector3Int &key) { return key.z == block.key; });
    onRemoveProtection.Raise(stateLogger, "OnRemoveProtection", block);
}

// Tells whether at least one cell is protected, which doesn't mean that a hit on a particular cell
// would be refused. Break tags and instigator entries don't count.
bool Simulator::HasProtectedBlockKey(const BlockModel &block) const {
    return ContainsBlock(protection.cascade, block.key) || ContainsBlock(protection.reduce, block.key) ||
           ContainsBlock(protection.turn, block.key);
}

// Removes one entry at most. If the same key was tagged twice, one tag stays.
void Simulator::RemoveProtectedBreakTag(const Vector3Int &key) {
    const auto tag = std::find(protection.breakTag.begin(), protection.breakTag.end(), key);
    if (tag != protection.breakTag.end())
        protection.breakTag.erase(tag);
}

bool Simulator::HasProtectedBreakTag(const BlockModel &block) const {
    return ContainsBlock(protection.breakTag, block.key);
}

void Simulator::ClearProtectedBlockKeys(BreakCadence cadence) {
    ProtectedKeys &keys = cadence == BreakCadence::OncePerTurn     ? protection.turn
                          : cadence == BreakCadence::OncePerReduce ? protection.reduce
                                                                   : protection.cascade;
    // Must run before the list is cleared, since its keys tell which break tags end with this
    // cadence.
    for (const Vector3Int &key : keys)
        RemoveProtectedBreakTag(key);
    keys.clear();
    if (cadence == BreakCadence::OncePerCascade)
        protection.multiBreak.clear();
    onClearProtection.Raise(stateLogger, "OnClearProtection", cadence);
}

// Target and cell complete each other. If both are set or both are missing, nothing changes. The
// target can still be null afterwards when the lookup finds no block, and CanBreakBlock then
// refuses the hit.
void Simulator::FillBreakContextTargetData(BreakContext &context) {
    const bool hasCell = context.targetCubeKey != BreakContext::invalidCubeKey;
    if (context.target && !hasCell)
        context.targetCubeKey = context.target->cubeKey;
    else if (!context.target && hasCell)
        context.target = board->TryGetBlockModel(context.targetCubeKey);
}

// The exception for combos lifts only the cascade protection. A key in the reduce or turn list
// still blocks the hit.
bool Simulator::IsProtected(const BreakContext &context, const Vector3Int &hit) const {
    // The combo of a block with the property MultiHitter may hit a block again that another combo has hit in the same
    // cascade.
    const bool passesCascade = context.instigatorType == BreakContext::Type::Combo &&
                               Contains(protection.multiBreak, hit) &&
                               board->GetProperties().GetBoolFromBlockName(context.instigator.name, Key::MultiHitter);
    return (!passesCascade && Contains(protection.cascade, hit)) || Contains(protection.reduce, hit) ||
           Contains(protection.turn, hit);
}

// Not a mere query: a hit that passes the checks reaches block.Break, and can lower the hit points
// even though the result is false. Call it once per hit. The checks come first so that a refused
// hit leaves the block untouched.
bool Simulator::CanBreakBlock(BreakContext &context) {
    if (!context.target)
        return false;
    BlockModel &block = *context.target;
    // The offset of the hit cell within the block, with y counted downwards from the block's own
    // cell. For a block at (3, 3) hit at (4, 2), x is 4 - 3 = 1 and y is 3 - 2 = 1. Keys added to
    // the protection lists must use the same orientation to match.
    const Vector3Int hit(context.targetCubeKey.x - block.cubeKey.x, block.cubeKey.y - context.targetCubeKey.y,
                         block.key);
    if (!context.passProtectedBlockKeysCheck && IsProtected(context, hit))
        return false;

    if (context.propertyCheck != Key::None) {
        // A tile that has the property overrules the block, even if its value is false. The block
        // is asked only if the tile lacks the property or the tile check is skipped.
        const bool tileDecides =
            !context.skipTilePropertyCheck && board->TileModelContains(context.targetCubeKey, context.propertyCheck);
        const bool isBreakable = tileDecides ? board->GetBoolFromTileModel(context.targetCubeKey, context.propertyCheck)
                                             : board->GetBoolFromBlock(block, context.propertyCheck);
        if (!isBreakable)
            return false;
    }
    if (!context.passProtectedBlockKeysInstigatorCheck && board->GetInt(block, Key::ProtectOnInstigator) > 0 &&
        Contains(protection.instigator,
                 {block.key, context.instigator.blockModelKey, static_cast<int32_t>(context.instigatorType)}))
        return false;

    if (block.Break(context, board->GetProperties(), true))
        return true;
    // The hit is too weak for a whole layer, but reduces the hit points.
    block.Break(context, board->GetProperties(), false);
    return false;
}

// Does no checks of its own beyond the null target, so protection holds only if CanBreakBlock was
// asked before. The context is filled in first because the action receives it.
void Simulator::BreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    if (!context.target)
        return;
    BlockModel &block = *context.target;
    context.viewOrderId = GetViewOrderId();
    context.targetDefinition = board->GetBlockDefinition(block.name);
    context.targetVariant = block.variants.empty() ? nullptr : block.variants[0].Definition();
    context.dooberGridKey = block.GridKey();
    context.dooberGridSize = block.GridSize();
    // The override flag wins even if the override action is null. Then no action runs, but the
    // score and the post-processing still follow.
    const BreakActionDefinition *action = block.useOverrideBreakAction ? block.overrideBreakAction
                                          : context.targetDefinition   ? context.targetDefinition->breakAction.Get()
                                                                       : nullptr;
    if (action)
        action->Apply(*this, context, delay, queue);
    IncrementScore(context.score, queue);
    turn.shouldRunPostProcessing = true;
}

// The context may come back with its target or cell filled in even when the result is false.
bool Simulator::TryBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    FillBreakContextTargetData(context);
    if (!CanBreakBlock(context))
        return false;
    BreakBlock(context, delay, queue);
    return true;
}

// With top, the context becomes the next one to be taken. Adding A and then B this way yields B
// before A.
void Simulator::AddBlockToDeferredBreak(const BreakContext &context, bool top) {
    deferredBreak.insert(top ? deferredBreak.begin() : deferredBreak.end(), context);
}

std::optional<BreakContext> Simulator::GetNextBlockToDeferredBreak() {
    if (deferredBreak.empty())
        return std::nullopt;
    // Copied before the erase, which would invalidate a reference to the front element.
    const BreakContext next = deferredBreak.front();
    deferredBreak.erase(deferredBreak.begin());
    return next;
}

void Simulator::RemoveBlockFromDeferredBreak(const BlockModel &block) {
    std::erase_if(deferredBreak, [&](const BreakContext &context) { return context.target == &block; });
}

// Contexts that so far have only a cell and no target are kept.
void Simulator::RemoveBlockFromDeferredBreak(int32_t blockKey) {
    std::erase_if(deferredBreak,
                  [&](const BreakContext &context) { return context.target && context.target->key == blockKey; });
}

}
