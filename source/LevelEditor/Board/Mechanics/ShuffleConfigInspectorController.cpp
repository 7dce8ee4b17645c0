/*
 * Fills an inspector's list view with plain block references, so a record here is the reference
 * itself and not a structure around it. Initialize prepares the choice of blocks, which the
 * callbacks from OnCreated use for new items and icons. An edit passes through a single row and is
 * reported only if another block was chosen.
 */
#include "LevelEditor/Board/Mechanics/ShuffleConfigInspectorController.h"

namespace LevelEditor {

void ShuffleConfigInspectorController::Initialize(DataAsset *asset, PexlarConfig *config,
                                                  const std::vector<Value> &extraParams) {
    // Must be filled before a callback or row uses it, since they dereference the optional without
    // a test.
    blockDefList.emplace(config->GetConfig<PexlarConfigBoardInspector>(), ElementSettingFlags::Placeable);
    RecordListInspectorController::Initialize(asset, config, extraParams);
}

void ShuffleConfigInspectorController::OnCreated() {
    using Self = ShuffleConfigInspectorController;
    RecordListInspectorController::OnCreated();
    List &view = *mainListView;
    view.CreateItemInstDelegate = [this] { return ElementOf(blockDefList->First()); };
    ListedRecords::Edit(view, *this, &Self::InitializeBlockListView, &Self::OnItemDataChanged);
    view.GetItemNameDelegate = [](int, const Element &element) {
        // An entry may refer to no block; it then keeps its place in the list under this name.
        return RecordIn(element) ? RecordIn(element)->Name() : "<None>";
    };
    view.GetItemIconDelegate = [this](int, const Element &element) {
        return blockDefList->IconOf(RecordIn(element).Get());
    };
}

void ShuffleConfigInspectorController::InitializeBlockListView(const Record &block, ListViewGenericData &fields) const {
    ConfigFields rows(boardInspectorConfig.Get(), "MechConfigNoShuffle");
    blockDefList->AddTo(rows, FIELD_BLOCK_DEFINITION, block);
    rows.Show(fields);
}

void ShuffleConfigInspectorController::OnItemDataChanged(Record &block, const ListViewGenericData &fields) {
    if (blockDefList->Choose(fields, FIELD_BLOCK_DEFINITION, block))
        OnDataChanged();
}

void ShuffleConfigInspectorController::Describe(TypeDescription<ShuffleConfigInspectorController> type) {
    type.Base<AbstractInspectorController>().Fields<&ShuffleConfigInspectorController::mainListView>();
}
DESCRIBED_TYPE(ShuffleConfigInspectorController, "LevelEditor.ShuffleConfigInspectorController")

}
