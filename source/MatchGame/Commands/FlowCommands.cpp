/*
 * Fills the commands that report the course of a turn, such as matches, combos, cascades and its
 * end, along with vibrations and callbacks. Most only store what the caller has worked out; a
 * match also needs copies of its blocks.
 */
#include "MatchGame/Commands/FlowCommands.h"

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
    // The assignment above has copied the two lists, but their entries still point to the
    // simulation's blocks. Each entry is taken by reference so that the copy replaces it in the
    // command's own list, while the caller's data stays as it was. Null entries remain null.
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
    // The combo isn't copied, so it must still exist when the command is played.
    combo = &made;
    return *this;
}

GenericAlert &GenericAlert::Set(const Mechanic &mechanic, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    // The mechanic is also kept by address and must outlive the playing.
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
    // The callback runs later than this call, so whatever it refers to must still exist then. It
    // stays in the command after a Release, until the next Set replaces it.
    action = std::move(callback);
    return *this;
}

}
