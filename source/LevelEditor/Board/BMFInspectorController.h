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

    // Adds an entry below the selected one, or at the end if none is selected.
    void AddTableEntry();
    void DeleteTableEntry();
    void HideAllBlockInspectors();
    // The names of the factories that can't be chosen as entries, because this factory, or one that contains it, would
    // then take blocks from itself.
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
    // Writes the changed entries to the factory, and updates what is shown.
    void ShowChange();
    void ShowSubBMFInspector(const GenericBlockDataContainer &container);
    // The factory inspector that contains this one; null if there is none.
    const BMFInspectorController *Around() const;

    Ref<Label> title;
    Ref<SceneObject> topEditContainer;
    Ref<ListViewBlockData> bmfListView;
    // The list's row templates, one for each kind of factory.
    Ref<AbstractListViewBlockDataItem> blockRow;
    Ref<AbstractListViewBlockDataItem> weightRow;
    Ref<AbstractListViewBlockDataItem> intervalRow;
    Ref<AbstractListViewBlockDataItem> factoryRow;
    // The titles above the columns of weights and intervals.
    Ref<SceneObject> weightTitles;
    Ref<SceneObject> intervalTitles;
    Ref<BlockDataVariantInspectorController> blockDataVariantInspector;
    Ref<SpawnerBMFAuxDataEditor> bmfSpawnerAuxEditor;
    // Contains the inspectors of entries that are factories themselves. Each inspector stays until the page closes, as
    // it may have unsaved changes.
    Ref<Transform> subInspectors;
    Ref<SceneObject> listManagementContainer;
    Ref<ListViewGenericData> otherDataListView;

    GridCellInfo selectionInfo;
    Owned<Factory> bmfAsset;
    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
};

}
