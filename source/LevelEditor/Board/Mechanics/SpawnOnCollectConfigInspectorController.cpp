/*
 * Runs two lists of one asset in a single inspector: block entries with a count, and spawners.
 * Edits in either list end in OnListChanged, which only sets a flag. OnLateUpdate turns that flag
 * into one OnDataChanged, and BeforeSave does so early so that no flagged change is left out.
 * While the spawners are being loaded, DisableDirtying keeps the flag from being set.
 */
#include "LevelEditor/Board/Mechanics/SpawnOnCollectConfigInspectorController.h"

#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

using MatchGame::BlockData;

void SpawnOnCollectConfigInspectorController::OnCreated() {
    using Self = SpawnOnCollectConfigInspectorController;
    const auto onChanged = [this](const Items &) { OnListChanged(); };
    List &entries = *mainListView;
    entries.CreateItemInstDelegate = &SpawnOnCollectConfigInspectorController::CreateSpawnDataInstance;
    ListedRecords::Edit(entries, *this, &Self::InitializeSpawnDataListView, &Self::OnSpawnItemDataChanged);
    entries.SyncEnumerableDataSourceToModelDelegate = onChanged;
    entries.AsyncSetItemIconDelegate = [](int, const Element &element, const List::Item &item) {
        SetSpawnItemIcon(RecordIn(element), item);
    };

    List &factories = *injectableFactoriesListView;
    // The spawners are of another type than the records of the main list, so they are unpacked by
    // naming their type. The delegates take this helper by copy, as they outlive OnCreated.
    const auto factoryIn = [](const Element &element) -> Factory & {
        return ListedRecords::RecordIn<Factory>(element);
    };
    factories.CreateItemInstDelegate = [] { return ListedRecords::ElementOf(Factory()); };
    ListedRecords::Edit(factories, *this, &Self::InitializeFactoriesDataListView, &Self::OnFactoryItemDataChanged);
    factories.SyncEnumerableDataSourceToModelDelegate = onChanged;
    factories.GetItemNameDelegate = [factoryIn](int index, const Element &element) {
        return SpawnerChoices::NameOf(index, factoryIn(element));
    };
    factories.GetItemIconDelegate = [factoryIn](int, const Element &element) {
        return SpawnerChoices::IconOf(factoryIn(element));
    };
    factories.GetItemColorDelegate = [](int, const Element &) { return SpawnerChoices::IconColor(); };
}

// --- Loading and saving lists ---

void SpawnOnCollectConfigInspectorController::SetDataSource() {
    RecordListInspectorController::SetDataSource();
    // Filling the list must not count as an edit. The former value is put back rather than false,
    // so that a caller that had already disabled this keeps it disabled.
    const bool before = std::exchange(DisableDirtying, true);
    ListedRecords::Show(*injectableFactoriesListView, assetCopy->injectableFactories);
    DisableDirtying = before;
}

void SpawnOnCollectConfigInspectorController::SyncDataSourceToModel() {
    RecordListInspectorController::SyncDataSourceToModel();
    // The base class knows only the main list, so the spawners are copied back here.
    assetCopy->injectableFactories = ListedRecords::In<Factory>(*injectableFactoriesListView);
}

// A change while DisableDirtying is set leaves the flag as it was: it neither sets it nor clears
// one set by an earlier edit.
void SpawnOnCollectConfigInspectorController::OnListChanged() { setDirty = setDirty || !DisableDirtying; }

void SpawnOnCollectConfigInspectorController::OnLateUpdate() {
    RecordListInspectorController::OnLateUpdate();
    // The flag is cleared before the call, so a change that OnDataChanged itself brings about is
    // kept for the next update.
    if (std::exchange(setDirty, false))
        OnDataChanged();
}

void SpawnOnCollectConfigInspectorController::BeforeSave() {
    // Records a change still waiting for the end of the frame before the base class goes on to
    // save.
    OnLateUpdate();
    RecordListInspectorController::BeforeSave();
}

// --- Spawned blocks ---

ListedRecords::Element SpawnOnCollectConfigInspectorController::CreateSpawnDataInstance() {
    const std::shared_ptr<BlockData> block = BoardEditingUtil::NewDefaultSpawnBlockData();
    // Without a default block the entry starts with an empty one, whose icon stays the default.
    return ElementOf({.block = block ? *block : BlockData(), .ensureCount = 1});
}

void SpawnOnCollectConfigInspectorController::InitializeSpawnDataListView(const Record &entry,
                                                                          ListViewGenericData &fields) const {
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigSpawnOnCollect");
    rows.Add(FIELD_ENSURE_COUNT, entry.ensureCount);
    rows.Add(FIELD_BLOCK_DATA, entry.block, {.HostsideAsset = Ref<Object>(assetToEdit.Get())});
    rows.Show(fields);
}

void SpawnOnCollectConfigInspectorController::OnSpawnItemDataChanged(Record &entry, const ListViewGenericData &fields) {
    bool hasChanged = TakeOver(fields, FIELD_ENSURE_COUNT, entry.ensureCount);
    // Joined with |= so that the block is taken over even when the count has changed too.
    hasChanged |= TakeOver(fields, FIELD_BLOCK_DATA, entry.block);
    if (hasChanged)
        OnListChanged();
}

void SpawnOnCollectConfigInspectorController::SetSpawnItemIcon(const Record &entry, const List::Item &item) {
    // The default icon is set first, because the sprite comes later through a callback, and is not
    // asked for when the entry has no block definition.
    item->icon = PexlarConfig::Instance()->MainConfig()->uiSettings.defaultIcon;
    if (entry.block.blockDefinition)
        BoardEditingUtil::CreateBoardElementSpriteAsync(
            entry.block, {32, 32}, [shown = std::weak_ptr(item)](Sprite *sprite, const Vector2 &, const Color &) {
                // The item may have been removed from the list by the time the sprite arrives. The
                // weak pointer then gives null and the sprite is dropped.
                if (const List::Item known = shown.lock())
                    known->icon = sprite;
            });
}

// --- Spawners ---

void SpawnOnCollectConfigInspectorController::InitializeFactoriesDataListView(const Factory &factory,
                                                                              ListViewGenericData &fields) {
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigSpawnOnCollect");
    availableSpawners.AddTo(rows, factory, *this);
    rows.Show(fields);
}

void SpawnOnCollectConfigInspectorController::OnFactoryItemDataChanged(Factory &factory,
                                                                       const ListViewGenericData &fields) {
    // Goes through the same flag as the main list, so edits of both in one frame give one
    // OnDataChanged.
    if (availableSpawners.Choose(fields, factory))
        OnListChanged();
}

void SpawnOnCollectConfigInspectorController::Describe(TypeDescription<SpawnOnCollectConfigInspectorController> type) {
    using Self = SpawnOnCollectConfigInspectorController;
    type.Base<AbstractInspectorController>().Fields<&Self::mainListView, &Self::injectableFactoriesListView>();
}
DESCRIBED_TYPE(SpawnOnCollectConfigInspectorController, "LevelEditor.SpawnOnCollectConfigInspectorController")

}
