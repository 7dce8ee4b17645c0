#pragma once

#include "LevelEditor/Board/ListViewBlockModifierData.h"
#include "LevelEditor/Board/VariantsInspectorController.h"

namespace LevelEditor {

// Edits the modifiers on a block, and how damaged the selected one is. Modifiers that users can't add are kept if the
// block already has them.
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
    // Updates the listed modifiers after the user has chosen how damaged one is.
    void FollowStage();

    Ref<ListViewBlockModifierData> modifiersListView;
    Ref<RectTransform> inspectorContainer;
    Ref<VariantsInspectorController> variantsInspector;
};

}
