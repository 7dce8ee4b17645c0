#pragma once

#include "LevelEditor/Board/ListViewBlockModifierData.h"
#include "LevelEditor/Board/VariantsInspectorController.h"

namespace LevelEditor {

// The modifiers on the block of a cell record, and the stages of the selected one. One that nobody may choose stays.
class BlockModifierInspectorController final : public AbstractBoardElementInspectorController {
public:
    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    void AddModifier();
    void DeleteModifier();

    void OnListViewModifierChanged(int32_t index);
    void SetBlockDataModifierDataSource();
    void SyncDataSourceToBlockData();

    static void Describe(TypeDescription<BlockModifierInspectorController> type);

protected:
    void OnCreated() override;

private:
    void ShowStages(int32_t index);
    // The picker has put another stage into the record.
    void FollowStage();

    Ref<ListViewBlockModifierData> modifiersListView;
    Ref<RectTransform> inspectorContainer;
    Ref<VariantsInspectorController> variantsInspector;
};

}
