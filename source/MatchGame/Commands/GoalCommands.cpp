/*
 * Fills in the commands that report goal progress to the views. Each Set hands a delay to its base
 * class and then overwrites the fields its own class declares, so a command object that is used
 * again keeps nothing from its last use.
 */
#include "MatchGame/Commands/GoalCommands.h"

namespace MatchGame {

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
    // The base was set from the goal block, so the consumed block is reachable only through this
    // pointer.
    consumedBlockModel = CopyOf(&consumedBlock);
    options = how;
    return *this;
}

UpdateBlockGoalView &UpdateBlockGoalView::Set(UpdateType updateType, int32_t goalIndex, int32_t amount, bool checkmark,
                                              bool isForQuest) {
    // Callers can't choose a delay here; it is fixed at 0.
    DebuggableCommand::Set(0);
    type = updateType;
    blockGoalIndex = goalIndex;
    count = amount;
    enableCheckmark = checkmark;
    isQuest = isForQuest;
    return *this;
}

}
