#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/ListViewBlockData.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

#include <set>

namespace LevelEditor {

class BlockDataVariantInspectorController;
class ListViewGenericData;
class PexlarConfigBoardInspector;
class SpawnerBMFAuxDataEditor;

// The inspector of a block model factory (BMF), which decides what a spawner brings: its entries, the selected one of
// them, and its own settings.
class BMFInspectorController final : public AbstractInspectorController {
public:
    using Factory = MatchGame::BlockModelFactoryDefinition;

    static constexpr int32_t BASE_ITEM_WEIGHT = 1000;
    static constexpr std::string_view FIELD_UNIQUE = "Unique";
    static constexpr std::string_view FIELD_RANDOMIZE = "Randomize";
    static constexpr std::string_view FIELD_REPEAT = "Repeat";
    static constexpr std::string_view FIELD_SPAWN_RATE_PERCENT = "Spawn Rate Percent";
    static constexpr std::string_view FIELD_FORCE_SPAWN_REMAINING_MOVE = "Force Spawn Remaining Move";

    Factory *bmfAssetDefinition() const { return dynamic_cast<Factory *>(assetToEdit.Get()); }

    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    bool OnSave() override;

    // Below the selected one, or at the end.
    void AddTableEntry();
    void DeleteTableEntry();
    void HideAllBlockInspectors();
    // Those that would take their blocks from themselves if this one took from them: itself, those around it, and
    // whoever takes from these.
    std::set<std::string> NamesNotOffered() const;

    static void Describe(TypeDescription<BMFInspectorController> type);

protected:
    Snapshot CloneAssetState(Object *stateObj) override;
    void RestoreState(const Snapshot &state) override;
    void TellFindings() override;
    void BringOut(AbstractInspectorController &inspector) override;

private:
    void ChooseListView();
    void SetDataSource();
    void ShowOtherData();
    void SyncDataSourceToAsset();

    void OnListViewBlockDataChanged(int32_t itemIdx);
    void OnBlockDataChanged(int32_t index);
    void OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState directEditState);
    void OnOtherDataChanged();
    // After each change of an entry.
    void ShowChange();
    void ShowSubBMFInspector(const GenericBlockDataContainer &container);
    // The inspector of the factory that this one belongs to.
    const BMFInspectorController *Around() const;

    Ref<Label> title;
    Ref<SceneObject> topEditContainer;
    Ref<ListViewBlockData> bmfListView;
    // The rows of the list, by what the factory has.
    Ref<AbstractListViewBlockDataItem> blockRow;
    Ref<AbstractListViewBlockDataItem> weightRow;
    Ref<AbstractListViewBlockDataItem> intervalRow;
    Ref<AbstractListViewBlockDataItem> factoryRow;
    // Over their columns.
    Ref<SceneObject> weightTitles;
    Ref<SceneObject> intervalTitles;
    Ref<BlockDataVariantInspectorController> blockDataVariantInspector;
    Ref<SpawnerBMFAuxDataEditor> bmfSpawnerAuxEditor;
    // Of factories in a list. Each stays as long as the page: it may have unsaved changes.
    Ref<Transform> subInspectors;
    Ref<SceneObject> listManagementContainer;
    Ref<ListViewGenericData> otherDataListView;

    GridCellInfo selectionInfo;
    Owned<Factory> bmfAsset;
    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
};

}
