#pragma once

#include "LevelEditor/Board/BaseConfigInspectorController.h"
#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"
#include "MatchGame/Effects/GoalTargetRules.h"

namespace LevelEditor {

// What containers hold: an ordered list of goals, to which blocks refer by number.
class GoalContainerConfigInspectorController final
    : public BaseConfigInspectorController<MatchGame::GoalContainerConfigDefinition,
                                           GenericEnumerableDataInspectorController> {
public:
    static constexpr std::string_view FIELD_BLOCK_DETECTOR = "Block Detector";
    using Detector = Ref<MatchGame::BlockDetector>;

    // False where one counts the block already, or none of these does.
    bool TryAddGoalDetector(const BlockDefInfo &info, const std::vector<Detector> &detectors);

    static void Describe(TypeDescription<GoalContainerConfigInspectorController> type);

protected:
    void OnCreated() override;
    void SetDataSource() override;
    void SyncDataSourceToModel() override;

private:
    using Item = GenericEnumerableDataInspectorController::Item;
    using Element = GenericEnumerableDataInspectorController::Element;

    void SyncListDataSourceToModel(const std::vector<Item> &items);
    void InitializeBlockDetectorListView(const Element &element, ListViewGenericData &fields) const;
    void OnItemDataChanged(const Element &element, ListViewGenericData &fields, int index);
    static std::string GetItemName(int index, const Element &element);
};

}
