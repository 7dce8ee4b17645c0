/*
 * Applies effects to the block at a cell: a new color, more hit points, a modifier, or just an
 * animation. Each Apply first checks whether the block qualifies and returns false if not, before
 * any command is queued. Otherwise it changes the model, where the effect has a rule to carry out,
 * and then queues the command that shows the result. The model changes even if the queue doesn't
 * record, so a look-ahead gets the same board. The Describe functions list the fields that make up
 * each definition.
 */
#include "MatchGame/Effects/BlockChangeEffects.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Difficulty/Recoloring.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// An empty list of keys gives true, so a definition without filter properties accepts every block.
bool HasAll(const BoardModel &board, BlockModel &block, const std::vector<Properties::Key> &keys) {
    return std::all_of(keys.begin(), keys.end(), [&](Properties::Key key) { return board.GetBool(block, key); });
}

}

bool ChangeColorEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                        const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    BlockModel *block = board.TryGetBlockModel(cubeKey);
    if (!block || !block->HasColor() || simulator.HasProtectedBlockKey(*block) ||
        !HasAll(board, *block, filterProperties))
        return false;

    // `color` refers either to the caller's memory or to this local one, which lasts for a single
    // call. Because it is a reference, a color chosen below is written back. If the first block
    // draws color 4, the memory holds 4, and later calls with the same memory use 4 without
    // choosing again.
    EffectCall::Memory ownMemory;
    int32_t &color = (call.memory && !resetColorEveryApply ? *call.memory : ownMemory).variantIndex;
    if (color == -1)
        color = ChooseColor(*block, board, call.breakContext);
    // The model is changed before MorphBlock is queued, so the command is filled in from the block
    // with its new color.
    SetColor(board, *block, block->variants[0], color);
    // The check at the top turns protected blocks away, so while the protection lasts, another
    // color effect leaves this block alone.
    simulator.AddProtectedBlockKey(*block, false, false);
    queue.Enqueue<MorphBlock>(call.parallel, *block, *block,
                              MorphBlock::Options{.effectView = effectView.Get(),
                                                  .animOut = animOut.Get(),
                                                  .animIn = animIn.Get(),
                                                  .waitForAnimComplete = waitForAnimComplete,
                                                  .ignoreForStats = true},
                              call.parentDelay, call.breakContext);
    return true;
}

// Tries the fixed rule first, which is either the target's color or the change table, and falls
// back to a random color if that yields -1.
int32_t ChangeColorEffectDefinition::ChooseColor(const BlockModel &block, BoardModel &board,
                                                 const BreakContext *context) const {
    const int32_t own = block.VariantIndex();
    int32_t color = -1;
    // With useTargetColor and a context, the table isn't consulted, even if there is no target;
    // that case goes straight to the random choice.
    if (context && useTargetColor) {
        color = context->target ? context->target->VariantIndex() : -1;
    } else {
        // The first matching entry wins: with 1 to 3 and 1 to 5 in the table, a block of color 1
        // becomes 3.
        const auto change = std::find_if(changeData.begin(), changeData.end(),
                                         [&](const VariantChangeData &data) { return data.fromVariantIndex == own; });
        if (change != changeData.end())
            color = change->toVariantIndex;
    }
    // A color from the target or the table is taken as it is, even if the block already has it.
    if (color != -1)
        return color;
    // Takes the first drawn color that differs from the block's own. For own color 2 and the list
    // 2, 0, 3, the result is 0.
    for (const int32_t drawn : board.GetRandomColorIndexList(false, false)) {
        if (drawn != own)
            return drawn;
    }
    // Reached when the list is empty or holds only the block's own color. Apply then still
    // protects the block, queues the morph and returns true.
    return own;
}

// AddHp comes last in the condition because it changes the block; the checks before it must all
// have passed. If it returns false, the effect counts as not applied and nothing is queued.
bool AddHpEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                  const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    BlockModel *block = board.TryGetBlockModel(cubeKey);
    if (!block || !ContainsName(targets, block->name) || !HasAll(board, *block, filterProperties) ||
        !block->AddHp(hp, false))
        return false;
    // Fetched outside the check for a command, so the simulator gets the same call whether or not
    // the queue records.
    const uint32_t viewOrderId = simulator.GetViewOrderId();
    MorphBlock *command = queue.Enqueue<MorphBlock>(
        call.parallel, *block, *block, MorphBlock::Options{.effectView = effectView.Get(), .ignoreForStats = true},
        call.parentDelay, call.breakContext);
    // Null if the queue doesn't record.
    if (command) {
        command->viewOrderCheck = true;
        command->viewOrderId = viewOrderId;
    }
    return true;
}

bool AddModifierEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                        const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    BlockModel *block = board.TryGetBlockModel(cubeKey);
    if (!block || !modifierData.modifierDefinition || !modifierData.modifierDefinition->Variant())
        return false;
    // The properties are looked up either by the block's name alone or for this particular block.
    // Only the second way passes the block itself to the board.
    const bool isAccepted =
        checkPropertiesOnBlockName
            ? std::all_of(filterProperties.begin(), filterProperties.end(),
                          [&](auto key) { return board.GetProperties().GetBoolFromBlockName(block->name, key); })
            : HasAll(board, *block, filterProperties);
    // HasModifier is asked of the block itself in both cases, so a block that reports a modifier
    // doesn't get another.
    if (!isAccepted || board.GetBool(*block, Properties::Key::HasModifier))
        return false;

    // -1 means no sound. The sound is queued ahead of the morph, so if the call is in series, the
    // morph follows it.
    if (morphSound != -1)
        queue.Enqueue<PlayAudio>(call.parallel, morphSound, call.parentDelay);
    block->AddModifier(*modifierData.modifierDefinition, modifierData);
    queue.Enqueue<MorphBlock>(call.parallel, *block, *block,
                              MorphBlock::Options{.effectView = effectView.Get(),
                                                  .animOut = animOut.Get(),
                                                  .animIn = animIn.Get(),
                                                  .waitForAnimComplete = waitForAnimComplete,
                                                  .ignoreForStats = true},
                              call.parentDelay, call.breakContext);
    return true;
}

// Changes nothing on the board; the result only tells whether a target was found and accepted.
bool AnimateBlockEffectDefinition::Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue,
                                         const EffectCall &call) const {
    BoardModel &board = simulator.Board();
    // Without triggers there is no target, so the code below can rely on at least one entry to
    // choose from.
    BlockModel *target = triggers.empty() ? nullptr : FindTarget(board, cubeKey, allowInterceptDepth);
    // None as the property means that any target will do.
    if (!target || (propertyCheck != Properties::Key::None && !board.GetBool(*target, propertyCheck)))
        return false;
    // The choice changes only what is seen, not the rules, so it doesn't use the board's random generator.
    const size_t chosen = queue.IsRecording() ? SharedRandom().NextInt(0, static_cast<int32_t>(triggers.size())) : 0;
    queue.Enqueue<AnimateBlock>(call.parallel, *target, call.parentDelay, triggers[chosen].Get(), waitForAnimComplete);
    return true;
}

void ChangeColorEffectDefinition::VariantChangeData::Describe(TypeDescription<VariantChangeData> type) {
    type.Fields<&VariantChangeData::fromVariantIndex, &VariantChangeData::toVariantIndex>();
}

// A new field must be added to this list as well, or it won't be part of the type's description.
void ChangeColorEffectDefinition::Describe(TypeDescription<ChangeColorEffectDefinition> type) {
    using Self = ChangeColorEffectDefinition;
    type.Base<EffectDefinition>()
        .Fields<&Self::filterProperties, &Self::changeData, &Self::effectView, &Self::animOut, &Self::animIn,
                &Self::useTargetColor, &Self::resetColorEveryApply, &Self::waitForAnimComplete>();
}
// The name is a separate string, so renaming the class doesn't change it.
DESCRIBED_TYPE(ChangeColorEffectDefinition, "MatchGame.ChangeColorEffectDefinition")

void AddHpEffectDefinition::Describe(TypeDescription<AddHpEffectDefinition> type) {
    using Self = AddHpEffectDefinition;
    type.Base<EffectDefinition>().Fields<&Self::targets, &Self::filterProperties, &Self::effectView, &Self::hp>();
}
DESCRIBED_TYPE(AddHpEffectDefinition, "MatchGame.AddHpEffectDefinition")

void AddModifierEffectDefinition::Describe(TypeDescription<AddModifierEffectDefinition> type) {
    using Self = AddModifierEffectDefinition;
    type.Base<EffectDefinition>()
        .Fields<&Self::modifierData, &Self::filterProperties, &Self::effectView, &Self::animOut, &Self::animIn,
                &Self::waitForAnimComplete, &Self::checkPropertiesOnBlockName, &Self::morphSound>();
}
DESCRIBED_TYPE(AddModifierEffectDefinition, "MatchGame.AddModifierEffectDefinition")

void AnimateBlockEffectDefinition::Describe(TypeDescription<AnimateBlockEffectDefinition> type) {
    type.Base<EffectDefinition>()
        .Fields<&AnimateBlockEffectDefinition::propertyCheck, &AnimateBlockEffectDefinition::allowInterceptDepth,
                &AnimateBlockEffectDefinition::waitForAnimComplete, &AnimateBlockEffectDefinition::triggers>();
}
DESCRIBED_TYPE(AnimateBlockEffectDefinition, "MatchGame.AnimateBlockEffectDefinition")

}
