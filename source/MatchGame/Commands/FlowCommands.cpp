#include "MatchGame/Commands/FlowCommands.h"

#include "MatchGame/Commands/EffectViewCommands.h"
#include "MatchGame/Commands/GoalCommands.h"

namespace MatchGame {

Vibrate &Vibrate::Set(const Norvex::VibrationDefinition *vibration, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    vibrationDefinition = vibration;
    return *this;
}

MatchedBlocks &MatchedBlocks::Set(const MatchBlockData &data, const Norvex::VibrationDefinition *vibration,
                                  uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    matchBlockData = data;
    for (auto *blocks : {&matchBlockData.combineBlocks, &matchBlockData.brokenBlocks}) {
        for (const BlockModel *&block : *blocks)
            block = CopyOf(block);
    }
    vibrationDefinition = vibration;
    return *this;
}

MadeCombo &MadeCombo::Set(const DualVector2 &cells, const Combo &made, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    key = cells;
    combo = &made;
    return *this;
}

GenericAlert &GenericAlert::Set(const Mechanic &mechanic, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    dispatchedBy = &mechanic;
    return *this;
}

SuggestedInGameBoosterInfo &SuggestedInGameBoosterInfo::Set(bool isOneGoalLeft, bool areRowGoalsLeft,
                                                            bool areColumnGoalsLeft, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    oneGoalLeft = isOneGoalLeft;
    rowGoalsLeft = areRowGoalsLeft;
    columnGoalsLeft = areColumnGoalsLeft;
    return *this;
}

ResolveEnd &ResolveEnd::Set(bool didChange, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    modelDidChange = didChange;
    return *this;
}

Cascade &Cascade::Set(int32_t count, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    cascadesCount = count;
    return *this;
}

ExecuteAction &ExecuteAction::Set(Action callback, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    action = std::move(callback);
    return *this;
}

ShowView &ShowView::Set(uint32_t milliseconds, int32_t index, const Vector3Int &cell, const Vector2Int &cellOffset,
                        bool isCentered, bool wait) {
    DebuggableCommand::Set(milliseconds);
    viewIndex = index;
    cubeKey = cell;
    offset = cellOffset;
    center = isCentered;
    waitForAnimComplete = wait;
    return *this;
}

ShowBlockEffectView &ShowBlockEffectView::Set(uint32_t milliseconds, const BlockDefinition *definition,
                                              const Vector3Int &cell, const Vector2Int &size, int32_t depth) {
    DebuggableCommand::Set(milliseconds);
    blockDefinition = definition;
    cubeKey = cell;
    gridSize = size;
    depthOffset = depth;
    return *this;
}

ShowEffectorView &ShowEffectorView::Set(const EffectorControllerDefinition *definition, int32_t variant,
                                        const Vector3Int &cell, uint32_t milliseconds, const Options &how) {
    DebuggableCommand::Set(milliseconds);
    effectorViewDefinition = definition;
    variantIndex = std::max(variant, 0);
    cubeKey = cell;
    options = how;
    BlockModel *copy = CopyOf(how.copyBlockView);
    if (copy && how.resetCopyBlockHp)
        copy->ResetHp(true);
    options.copyBlockView = copy;
    return *this;
}

ShowFirework &ShowFirework::Set(int32_t index, const Vector3Int &from, const Vector2 &fromOffset, const Vector3Int &to,
                                uint32_t milliseconds, float seconds, float secondsAdded, int32_t followedBlock,
                                float speedFactor) {
    DebuggableCommand::Set(milliseconds);
    viewIndex = index;
    origin = from;
    originOffset = fromOffset;
    destination = to;
    duration = seconds;
    durationAdjustment = secondsAdded;
    syncTweensWith = followedBlock;
    speed = speedFactor;
    return *this;
}

DisplayBoardOverlay &DisplayBoardOverlay::Set(float seconds, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    period = seconds;
    return *this;
}

CollectDoober &CollectDoober::Set(int32_t index, const std::string &id, const Vector2Int &cell, const Vector2Int &size,
                                  int32_t amount, const Norvex::View *prototype, uint32_t milliseconds, bool isForQuest,
                                  const Ref<DataAsset> &bindingKey, bool isEffectOnly) {
    DebuggableCommand::Set(milliseconds);
    goalIndex = index;
    goalId = id;
    gridKey = cell;
    gridSize = size;
    count = amount;
    viewPrototype = prototype;
    isQuest = isForQuest;
    goalSetBindingKey = bindingKey;
    effectOnly = isEffectOnly;
    return *this;
}

ConsumeBlockGoal &ConsumeBlockGoal::Set(const BlockModel &goalBlock, const BlockModel &consumedBlock,
                                        uint32_t milliseconds, const Options &how) {
    SimpleBlock::Set(goalBlock, milliseconds);
    goalBlockModel = CopyOf(&goalBlock);
    consumedBlockModel = CopyOf(&consumedBlock);
    options = how;
    return *this;
}

UpdateBlockGoalView &UpdateBlockGoalView::Set(UpdateType updateType, int32_t goalIndex, int32_t amount, bool checkmark,
                                              bool isForQuest) {
    DebuggableCommand::Set(0);
    type = updateType;
    blockGoalIndex = goalIndex;
    count = amount;
    enableCheckmark = checkmark;
    isQuest = isForQuest;
    return *this;
}

}
