#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "MatchGame/Effects/GoalTargetRules.h"

namespace LevelEditor {

// What containers hold: an ordered list of goals, to which blocks refer by number.
class GoalContainerConfigInspectorController final
    : public RecordListInspectorController<MatchGame::GoalContainerConfigDefinition,
                                           &MatchGame::GoalContainerConfigDefinition::goalDetectors> {
public:
    static constexpr std::string_view FIELD_BLOCK_DETECTOR = "Block Detector";
    using Detector = Ref<MatchGame::BlockDetector>;

    // False where one counts the block already, or none of these does.
    bool TryAddGoalDetector(const BlockDefInfo &info, const std::vector<Detector> &detectors);

    static void Describe(TypeDescription<GoalContainerConfigInspectorController> type);

protected:
    void OnCreated() override;

private:
    static void InitializeBlockDetectorListView(const Detector &detector, ListViewGenericData &fields);
    void OnItemDataChanged(Detector &detector, const ListViewGenericData &fields);
    static std::string GetItemName(int index, const Detector &detector);
};

}
