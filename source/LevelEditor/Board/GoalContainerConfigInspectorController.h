#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "MatchGame/Effects/GoalTargetRules.h"

namespace LevelEditor {

// Edits the goals that containers can hold: an ordered list, to which blocks refer by index.
class GoalContainerConfigInspectorController final
    : public RecordListInspectorController<MatchGame::GoalContainerConfigDefinition,
                                           &MatchGame::GoalContainerConfigDefinition::goalDetectors> {
public:
    static constexpr std::string_view FIELD_BLOCK_DETECTOR = "Block Detector";
    using Detector = Ref<MatchGame::BlockDetector>;

    // Adds to the goals the first of these detectors that counts the block. Returns false if there is none, or if a
    // goal counts the block already.
    bool TryAddGoalDetector(const BlockDefInfo &info, const std::vector<Detector> &detectors);

    static void Describe(TypeDescription<GoalContainerConfigInspectorController> type);

protected:
    void OnCreated() override;

private:
    void InitializeBlockDetectorListView(const Detector &detector, ListViewGenericData &fields) const;
    void OnItemDataChanged(Detector &detector, const ListViewGenericData &fields);
    static std::string GetItemName(int index, const Detector &detector);
};

}
