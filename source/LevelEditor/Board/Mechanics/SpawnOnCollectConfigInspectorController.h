#pragma once

#include "LevelEditor/Board/Mechanics/RecordListInspectorController.h"
#include "MatchGame/Mechanics/Spawners/SpawnOnCollect.h"

namespace LevelEditor {

// Edits which blocks a board must always have, and the spawners from which new ones may come.
class SpawnOnCollectConfigInspectorController final
    : public RecordListInspectorController<MatchGame::SpawnOnCollectConfigDefinition,
                                           &MatchGame::SpawnOnCollectConfigDefinition::spawnData> {
public:
    static constexpr std::string_view FIELD_ENSURE_COUNT = "Ensure Count";
    static constexpr std::string_view FIELD_BLOCK_DATA = "Block Data";
    static constexpr std::string_view FIELD_SPAWNER_FACTORY = SpawnerChoices::FIELD_SPAWNER_FACTORY;

    // Whether the asset has unsaved changes, including those that are only recorded at the end of this frame.
    bool DirtySelf() const override { return setDirty || RecordListInspectorController::DirtySelf(); }

    static void Describe(TypeDescription<SpawnOnCollectConfigInspectorController> type);

protected:
    void OnCreated() override;
    void SetDataSource() override;
    void SyncDataSourceToModel() override;
    void BeforeSave() override;

private:
    using Factory = SpawnerChoices::Spawner;

    void OnLateUpdate() override;
    // Called when either list has changed. Changes of both lists in one frame are recorded as one step for undo.
    void OnListChanged();

    static Element CreateSpawnDataInstance();
    void InitializeSpawnDataListView(const Record &entry, ListViewGenericData &fields) const;
    void OnSpawnItemDataChanged(Record &entry, const ListViewGenericData &fields);
    static void SetSpawnItemIcon(const Record &entry, const List::Item &item);

    void InitializeFactoriesDataListView(const Factory &factory, ListViewGenericData &fields);
    void OnFactoryItemDataChanged(Factory &factory, const ListViewGenericData &fields);

    Ref<List> injectableFactoriesListView;
    SpawnerChoices availableSpawners;
    bool setDirty = false;
};

}
