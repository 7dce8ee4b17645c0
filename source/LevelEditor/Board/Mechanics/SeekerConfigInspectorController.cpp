/*
 * Fills an inspector's list view with records that pair a block with a priority, a range of turns
 * and a cap. Initialize prepares the choice of blocks, on which the callbacks set in OnCreated
 * depend. InitializePriorityDataListView lays a record out as rows, and OnItemDataChanged takes
 * the rows back and reports a change only if some value differs.
 */
#include "LevelEditor/Board/Mechanics/SeekerConfigInspectorController.h"

namespace LevelEditor {

void SeekerConfigInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                                 const std::vector<Value> &extraParams) {
    // The callbacks and rows below dereference this optional without a test, so it is filled
    // before the base class starts with the asset.
    blockDefList.emplace(config->GetConfig<PexlarConfigBoardInspector>(), ElementSettingFlags::Seekable);
    RecordListInspectorController::Initialize(asset, config, extraParams);
}

void SeekerConfigInspectorController::OnCreated() {
    using Self = SeekerConfigInspectorController;
    RecordListInspectorController::OnCreated();
    List &view = *mainListView;
    view.CreateItemInstDelegate = [this] { return ElementOf({.block = blockDefList->First()}); };
    ListedRecords::Edit(view, *this, &Self::InitializePriorityDataListView, &Self::OnItemDataChanged);
    view.GetItemNameDelegate = [](int, const Element &element) {
        const Record &record = RecordIn(element);
        // Priority 2 without a block reads "P2:<None>".
        return Format("P{0}:{1}", record.priority, record.block ? record.block->Name() : "<None>");
    };
    view.GetItemIconDelegate = [this](int, const Element &element) {
        return blockDefList->IconOf(RecordIn(element).block.Get());
    };
}

void SeekerConfigInspectorController::InitializePriorityDataListView(const Record &record,
                                                                     ListViewGenericData &fields) const {
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigSeeker");
    blockDefList->AddTo(rows, FIELD_BLOCK_DEFINITION, record.block);
    rows.Add(FIELD_PRIORITY, record.priority);
    rows.Add(FIELD_TURNSTART, record.turnStart);
    rows.Add(FIELD_TURNEND, record.turnEnd);
    rows.Add(FIELD_CAP, record.cap);
    rows.Show(fields);
}

void SeekerConfigInspectorController::OnItemDataChanged(Record &record, const ListViewGenericData &fields) {
    bool hasChanged = blockDefList->Choose(fields, FIELD_BLOCK_DEFINITION, record.block);
    // The results are joined with |=, which evaluates its right side even when an earlier field
    // has changed. With || the fields after the first changed one would not be taken over.
    hasChanged |= TakeOver(fields, FIELD_PRIORITY, record.priority);
    hasChanged |= TakeOver(fields, FIELD_TURNSTART, record.turnStart);
    hasChanged |= TakeOver(fields, FIELD_TURNEND, record.turnEnd);
    hasChanged |= TakeOver(fields, FIELD_CAP, record.cap);
    if (hasChanged)
        OnDataChanged();
}

void SeekerConfigInspectorController::Describe(TypeDescription<SeekerConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&SeekerConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(SeekerConfigInspectorController, "LevelEditor.SeekerConfigInspectorController")

}
