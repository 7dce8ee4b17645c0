/*
 * Edits a block model factory: its entries, which are blocks or nested factories, and its own
 * settings. Edits go to bmfAsset, a working copy of the definition, from which the rows and the
 * setting fields are built. Changes to entries end in ShowChange, which writes the rows back into
 * the copy, passes it to TakeContent and marks the asset dirty; OnOtherDataChanged does the last
 * two steps for settings. Selecting an entry opens the variant inspector for a block, or another
 * inspector for a nested factory, and Around follows that nesting outwards.
 */
#include "LevelEditor/Board/BMFInspectorController.h"

#include "Foundation/Format.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BlockDataVariantInspectorController.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/Checks/BoardContents.h"
#include "LevelEditor/Board/FactoryEntries.h"
#include "LevelEditor/Board/SpawnerBMFAuxDataEditor.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Plugins/ValidationResult.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;
using FactoryEntries::SettingsOf;
using BlockItems = ListViewBlockData::Items;

// --- Setup ---

void BMFInspectorController::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    boardInspectorConfig = config->GetConfig<PexlarConfigBoardInspector>();
    if (!boardInspectorConfig)
        config->ShowNotifyAutohide("BoardInspector not configured!");
    selectionInfo.minimizeVariantInspector = true;
    // This makes the variant inspector start as DirectEditInactive and become DirectEditActive
    // once it is set up. Without it the state would stay Disabled, and OnBlockDataUpdate would
    // drop each change.
    selectionInfo.tryBlockInPlaceUpdate = true;
    blockDataVariantInspector->OnBlockElementUpdate->Updated.Add({this, &BMFInspectorController::OnBlockDataUpdate});
    otherDataListView->OnDataChanged.Add({this, &BMFInspectorController::OnOtherDataChanged});
    bmfListView->Selected.Add({this, &BMFInspectorController::OnListViewBlockDataChanged});
    bmfListView->OnDataChanged.Add({this, &BMFInspectorController::OnBlockDataChanged});
    // The copy must exist before the calls below: ChooseListView looks at its type,
    // CloneAssetState copies it, and SetDataSource builds the rows from it.
    bmfAsset = CopyOf(*bmfAssetDefinition());
    ChooseListView();
    BeginStates();
    SetDataSource();
    bmfListView->SetSelectedIndex(0);
}

// Starts again from the definition. The row template isn't chosen again, so this relies on the
// factory still being of the same kind as in Initialize.
void BMFInspectorController::Refresh() {
    bmfAsset = CopyOf(*bmfAssetDefinition());
    SetDataSource();
}

void BMFInspectorController::ChooseListView() {
    Factory *const factory = bmfAsset.get();
    const bool isSpawner = SettingsOf<SpawnerBlockModelFactory>(factory);
    // A spawner counts as weighted, so it gets the weight rows and titles, and the top container
    // as well. The order of the choices below matters if a factory fits several: weights come
    // first, then intervals, then nested factories, and plain block rows are the fallback.
    const bool hasWeights = isSpawner || SettingsOf<RandomBlockModelFactory>(factory);
    const bool hasIntervals = SettingsOf<IntervalBlockModelFactory>(factory);
    const bool hasFactories = SettingsOf<BlockModelFactoryList>(factory);
    bmfListView->SetRowTemplate((hasWeights     ? weightRow
                                 : hasIntervals ? intervalRow
                                 : hasFactories ? factoryRow
                                                : blockRow)
                                    .Get());
    weightTitles->SetActive(hasWeights);
    intervalTitles->SetActive(hasIntervals);
    topEditContainer->SetActive(isSpawner);
    listManagementContainer->SetActive(FactoryEntries::IsList(*factory));
    subInspectors->Host()->SetActive(hasFactories);
    // Stays hidden until an entry with a block is selected.
    blockDataVariantInspector->Host()->SetActive(false);
}

// Must be called whenever bmfAsset is replaced, as Refresh and RestoreState do, because the rows
// and the spawner's editor are given plain pointers to the old copy.
void BMFInspectorController::SetDataSource() {
    title->SetText(Format("What \"{0}\" brings", bmfAssetDefinition()->Name()));
    // Filling the controls isn't an edit by the user. The earlier value is put back at the end
    // instead of false, so a caller that has already set the flag keeps it.
    const bool before = std::exchange(DisableDirtying, true);
    const int selected = bmfListView->SelectedIndex();
    auto items = std::make_shared<BlockItems>();
    for (FactoryEntries::Entry &entry : FactoryEntries::Of(*bmfAsset))
        items->Add(
            std::make_shared<GenericBlockDataContainer>(std::move(entry), bmfAsset.get(), bmfAssetDefinition(), this));
    bmfListView->SetDataSource(std::move(items));
    bmfListView->UpdateItems();
    // The old index is used again only if it still exists: with index 4 and a new list of 3 rows,
    // nothing is selected here.
    if (selected >= 0 && selected < bmfListView->ItemsCount())
        bmfListView->Select(selected);
    if (auto *const spawner = dynamic_cast<SpawnerBMFAuxDataEditor::Spawner *>(bmfAsset.get()))
        bmfSpawnerAuxEditor->Initialize(this, *bmfAssetDefinition(), spawner, {this, [this] { ShowChange(); }});
    ShowOtherData();
    DisableDirtying = before;
}

// --- The factory's own settings ---

void BMFInspectorController::ShowOtherData() {
    auto fields = std::make_shared<ListViewGenericData::Items>();
    const auto add = [&](auto value, std::string_view label) {
        // The type of the value decides the type of the field, so a bool gives a
        // GenericDataField<bool>. OnOtherDataChanged casts to the type of the member it writes to,
        // so the two must agree or the setting is skipped.
        auto field = std::make_shared<Norvex::GenericDataField<decltype(value)>>(value, std::string(label));
        if (boardInspectorConfig)
            field->Options.ToolTip = boardInspectorConfig->GetTooltip("BlockModelFactory", label).value_or("");
        fields->Add(std::move(field));
    };
    if (const auto *const sequence = SettingsOf<SequenceBlockModelFactory>(bmfAsset.get())) {
        add(sequence->randomize, FIELD_RANDOMIZE);
        add(sequence->repeat, FIELD_REPEAT);
    } else if (const auto *const objective = SettingsOf<ObjectiveBlockModelFactory>(bmfAsset.get())) {
        add(objective->spawnRatePercent, FIELD_SPAWN_RATE_PERCENT);
        add(objective->forceSpawnRemainingMove, FIELD_FORCE_SPAWN_REMAINING_MOVE);
    }
    add(bmfAsset->unique, FIELD_UNIQUE);
    constexpr float rowHeight = 30, rim = 4;
    // A sequence shows three fields, which gives 3 * 30 + 4 = 94; a factory with just the unique
    // flag gets 34.
    const float height = float(fields->Count()) * rowHeight + rim;
    otherDataListView->GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Vertical,
                                                                {.minimum = height, .preferred = height});
    otherDataListView->SetDataSource(std::move(fields));
}

void BMFInspectorController::OnOtherDataChanged() {
    auto *const sequence = SettingsOf<SequenceBlockModelFactory>(bmfAsset.get());
    auto *const objective = SettingsOf<ObjectiveBlockModelFactory>(bmfAsset.get());
    for (const ListViewGenericData::Field &field : *otherDataListView->DataSource()) {
        // Writes a field to its target if both the type and the label match. A null target means
        // that this kind of factory lacks the setting. Each field is offered to all the targets
        // below, and its label picks the right one.
        const auto take = [&]<typename T>(std::string_view label, T *target) {
            const auto *const known = dynamic_cast<const Norvex::GenericDataField<T> *>(field.get());
            if (known && target && field->Label() == label)
                *target = known->Value;
        };
        take(FIELD_UNIQUE, &bmfAsset->unique);
        take(FIELD_RANDOMIZE, sequence ? &sequence->randomize : nullptr);
        take(FIELD_REPEAT, sequence ? &sequence->repeat : nullptr);
        take(FIELD_SPAWN_RATE_PERCENT, objective ? &objective->spawnRatePercent : nullptr);
        take(FIELD_FORCE_SPAWN_REMAINING_MOVE, objective ? &objective->forceSpawnRemainingMove : nullptr);
    }
    TakeContent(*bmfAsset);
    SetDirty();
}

// --- The factory's entries ---

void BMFInspectorController::SyncDataSourceToAsset() {
    // The rows decide: the whole list of entries is rebuilt in row order, so adding, deleting and
    // editing need no separate handling. Only the working copy is changed here.
    std::vector<FactoryEntries::Entry> entries;
    for (const BlockDataEntry &item : *bmfListView->DataSource())
        entries.push_back(item->Object());
    FactoryEntries::Set(*bmfAsset, entries);
}

void BMFInspectorController::ShowChange() {
    // Comes first, since TakeContent is given bmfAsset, which doesn't have the new entries until
    // the rows are written back.
    SyncDataSourceToAsset();
    TakeContent(*bmfAsset);
    SetDirty();
    if (AbstractListViewBlockDataItem *const row = bmfListView->GetItemComponent(bmfListView->SelectedIndex()))
        row->UpdateBlockView(true);
    // The other rows are told too, not just the selected one. The cast is unchecked, so each row
    // template that ChooseListView can set must be an AbstractListViewBlockDataItem.
    bmfListView->ForEachRow(
        [](Norvex::DesktopRow &row) { static_cast<AbstractListViewBlockDataItem &>(row).PostDataChangeUpdate(); });
    bmfSpawnerAuxEditor->UpdateWeightPctText();
}

void BMFInspectorController::AddTableEntry() {
    std::optional<FactoryEntries::Entry> entry = FactoryEntries::New(*bmfAsset, BASE_ITEM_WEIGHT);
    if (!entry)
        return;
    // The new entry goes right below the selected one, or to the end if none is selected: with 4
    // rows, a selection of 1 gives place 2, and no selection gives place 4.
    const int place = bmfListView->SelectedIndex() < 0 ? bmfListView->ItemsCount() : bmfListView->SelectedIndex() + 1;
    bmfListView->DataSource()->Insert(place, std::make_shared<GenericBlockDataContainer>(
                                                 std::move(*entry), bmfAsset.get(), bmfAssetDefinition(), this));
    bmfListView->SetSelectedIndex(place);
    bmfListView->ScrollTo(place);
    ShowChange();
}

void BMFInspectorController::DeleteTableEntry() {
    const int selected = bmfListView->SelectedIndex();
    if (selected < 0)
        return;
    bmfListView->DataSource()->RemoveAt(selected);
    // The count is already the reduced one. Of 4 rows, deleting row 1 selects row 1 again, now the
    // entry that followed, while deleting the last, row 3, selects min(3, 2) = 2.
    if (bmfListView->ItemsCount() > 0)
        bmfListView->SetSelectedIndex(std::min(selected, bmfListView->ItemsCount() - 1));
    else
        HideAllBlockInspectors();
    ShowChange();
}

void BMFInspectorController::OnListViewBlockDataChanged(int32_t itemIdx) {
    const GenericBlockDataContainer &container = *(*bmfListView->DataSource())[itemIdx];
    const GenericBlockDataContainer::Block block = container.GetBlockData();
    // An entry without a block is a nested factory.
    if (!block)
        return ShowSubBMFInspector(container);
    if (!boardInspectorConfig)
        return;
    // The inspector gets a copy of the block: it fills in default data, and merely selecting an entry mustn't change
    // the entry.
    selectionInfo.selectedBlockData = std::make_shared<BlockData>(*block);
    selectionInfo.hostsideAsset = assetToEdit;
    blockDataVariantInspector->Host()->SetActive(true);
    // Changes reported during this call arrive as DirectEditInactive, and OnBlockDataUpdate
    // ignores them, so the defaults stay in the copy.
    blockDataVariantInspector->Initialize(selectionInfo, *boardInspectorConfig, nullptr);
}

void BMFInspectorController::OnBlockDataChanged(int32_t index) {
    if (index < 0 || index >= bmfListView->ItemsCount())
        return;
    // Must precede the code below: selecting the row makes OnListViewBlockDataChanged load this
    // block into selectionInfo, where the inspector adds the defaults that are then copied back.
    bmfListView->Select(index);
    // A block of a new kind has no variants yet, and takes those that the inspector has chosen by default.
    const GenericBlockDataContainer::Block block = (*bmfListView->DataSource())[index]->GetBlockData();
    // Without boardInspectorConfig the selection handler returns before it fills
    // selectedBlockData, so there would be nothing to copy from.
    if (block && block->variants.empty() && boardInspectorConfig) {
        block->variants = selectionInfo.selectedBlockData->variants;
        block->dataFields = selectionInfo.selectedBlockData->dataFields;
    }
    ShowChange();
}

// Called when the inspector of the selected entry has changed its block.
void BMFInspectorController::OnBlockDataUpdate(GridCellInfo &cell,
                                               BlockDataUpdateEvent::DirectEditModeState directEditState) {
    const BlockDataEntry selected = bmfListView->SelectedItem();
    const GenericBlockDataContainer::Block block = selected ? selected->GetBlockData() : nullptr;
    // There is no block if nothing is selected or if the entry is a nested factory.
    if (!block || directEditState != BlockDataUpdateEvent::DirectEditModeState::DirectEditActive)
        return;
    // The whole block is overwritten below, but whether it is enabled belongs to the entry; the
    // inspector's copy dates from the selection and may hold an older value.
    const bool isEnabled = block->enabled;
    *block = *cell.selectedBlockData;
    block->enabled = isEnabled;
    ShowChange();
}

void BMFInspectorController::HideAllBlockInspectors() {
    blockDataVariantInspector->HideAllBlockInspectors();
    blockDataVariantInspector->Host()->SetActive(false);
    // Nested inspectors are just deactivated, not destroyed, so ShowSubBMFInspector can find them
    // again.
    for (const Transform *const inspector : subInspectors->Children())
        inspector->Host()->SetActive(false);
}

const BMFInspectorController *BMFInspectorController::Around() const {
    // Null for the outermost inspector, whose parent is of another type or absent. This ends the
    // loops that walk outwards.
    return dynamic_cast<const BMFInspectorController *>(parentInspector.Get());
}

// Collects the names whose choice would make a factory contain itself. If B is edited inside A,
// these are A, B, and the known spawners that take from either: choosing A within B would close
// the circle A, B, A.
std::set<std::string> BMFInspectorController::NamesNotOffered() const {
    std::set<std::string> names;
    for (const BMFInspectorController *each = this; each; each = each->Around()) {
        const Factory &edited = *each->bmfAssetDefinition();
        names.insert(edited.Name());
        const auto known = BoardEditingUtil::GetAvailableSpawners<BoardEditingUtil::SpawnersByName>(&edited);
        for (const auto &[name, factory] : known.container) {
            if (TakesFrom(*factory, edited))
                names.insert(name);
        }
    }
    return names;
}

void BMFInspectorController::ShowSubBMFInspector(const GenericBlockDataContainer &container) {
    HideAllBlockInspectors();
    const Ref<Factory> factory = container.GetElement<GenericBlockDataContainer::Factory>();
    const AssetTypeInfo *const type = factory ? editorConfig->MainConfig()->GetAssetTypeInfo(factory.Get()) : nullptr;
    if (!type || !type->inspector)
        return;
    const BMFInspectorController *page = this;
    // Walks outwards from this inspector. If the loop completes, page is the outermost one, from
    // which the search below covers all the nested inspectors.
    for (const BMFInspectorController *each = this; each; each = each->Around()) {
        // A factory that contains itself already has an open inspector.
        if (each->IsEditing(factory.Get()))
            return;
        page = each;
    }
    // If another inspector on this page already edits the factory's file, the new one edits the same copy.
    Ref<DataAsset> edited = factory;
    AbstractInspectorController *inspector = nullptr;
    // The argument true includes inactive inspectors, which matters because HideAllBlockInspectors
    // has just switched off those of this one.
    for (auto *const each : page->Host()->GetComponentsInChildren<BMFInspectorController>(true)) {
        const EditedFile *const file = each->FileOfAsset();
        if (const Ref<DataAsset> copy = file ? file->CopyOf(*factory) : nullptr)
            edited = copy;
        // Only a direct child of this inspector is used again. One that edits the same factory
        // elsewhere on the page sits in another container, so it merely supplies the shared copy.
        if (each->Around() == this && each->IsEditing(factory.Get()))
            inspector = each;
    }
    if (!inspector) {
        // Placed under subInspectors so that HideAllBlockInspectors reaches it. This inspector is
        // passed as the parent, which is the link that Around follows.
        inspector = Instantiate(type->inspector.Get(), subInspectors.Get());
        inspector->InitializeWithParent(edited.Get(), editorConfig.Get(), this);
        RegisterSubAssetInspector(inspector);
    }
    inspector->Host()->SetActive(true);
}

void BMFInspectorController::BringOut(AbstractInspectorController &inspector) {
    // The inspector is shown even if what it edits is no longer in bmfListView.
    HideAllBlockInspectors();
    inspector.Host()->SetActive(true);
    for (int i = 0; i < bmfListView->ItemsCount(); ++i) {
        const auto factory = (*bmfListView->DataSource())[i]->GetElement<GenericBlockDataContainer::Factory>();
        // If several rows hold the same factory, the first is selected.
        if (inspector.IsEditing(factory.Get()))
            return bmfListView->Select(i);
    }
}

// --- Undo states ---

AbstractInspectorController::Snapshot BMFInspectorController::CloneAssetState(Object *) {
    // The state gets its own copy, so later edits to bmfAsset don't alter it. The Snapshot takes
    // over the released pointer and disposes of it through EndAndDelete.
    return Snapshot(CopyOf(*bmfAsset).release(), EndAndDelete());
}

void BMFInspectorController::RestoreState(const Snapshot &state) {
    // Copied again rather than taken over, so the stored state remains intact and can be restored
    // repeatedly. The cast throws std::bad_cast if the state isn't a Factory.
    bmfAsset = CopyOf(dynamic_cast<const Factory &>(*state));
    TakeContent(*bmfAsset);
    SetDataSource();
    // The restored list may be empty, and then no selection would replace the inspectors still
    // showing an entry of the former list.
    if (bmfListView->ItemsCount() == 0)
        HideAllBlockInspectors();
    else
        bmfListView->Select(0);
}

// With no changes this returns false without calling the base class.
bool BMFInspectorController::OnSave() { return Dirty() && AbstractInspectorController::OnSave(); }

void BMFInspectorController::TellFindings() {
    const auto result = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
    // The result is boxed as a shared pointer, so what the call adds to it can be read from the
    // same object afterwards.
    editorConfig->MainConfig()->rpcDefs.validateAssetsRPC.ExecuteStatic(
        {ToValue(assetToEdit.Get()), Value::Box(result), Value()});
    for (const PexlarUtils::ValidationResultInfo &finding : PexlarUtils::GetValidationResultAsList(*result, false))
        editorConfig->ShowNotifyAutohide(finding.result, 5, Norvex::NotifySequence::None, finding.resultType);
}

void BMFInspectorController::Describe(TypeDescription<BMFInspectorController> type) {
    using Self = BMFInspectorController;
    // Lists the controls that the code above uses without creating them. The working copy and
    // boardInspectorConfig are left out, since Initialize obtains both.
    type.Base<AbstractInspectorController>()
        .Fields<&Self::title, &Self::topEditContainer, &Self::bmfListView, &Self::blockRow, &Self::weightRow,
                &Self::intervalRow, &Self::factoryRow, &Self::weightTitles, &Self::intervalTitles,
                &Self::blockDataVariantInspector, &Self::bmfSpawnerAuxEditor, &Self::subInspectors,
                &Self::listManagementContainer, &Self::otherDataListView>()
        .Methods<&Self::AddTableEntry, &Self::DeleteTableEntry>();
}
DESCRIBED_TYPE(BMFInspectorController, "LevelEditor.BMFInspectorController")

}
