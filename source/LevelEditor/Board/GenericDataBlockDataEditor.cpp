/*
 * Holds two editors for generic data fields, one for a block and one for the weights of colours.
 * The block editor works on its own copy of the block, which it shares with the variant inspector
 * through selectionInfo, and writes the whole copy back to the field after a change. The weights
 * editor mirrors the field into list items and works out each colour's share of the total again
 * whenever a weight changes. Both leave typedDataField null when they get a field of another type,
 * and their handlers then do nothing.
 */
#include "LevelEditor/Board/GenericDataBlockDataEditor.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Board/BlockDataVariantInspectorController.h"
#include "LevelEditor/Board/ListViewBlockData.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "MatchGame/Board/ColorSet.h"

namespace LevelEditor {

using MatchGame::BlockData;

// --- Editing a block ---

void GenericDataBlockDataEditor::OnCreated() {
    selectionInfo.minimizeVariantInspector = true;
    // The choices are refreshed first, so that the current block is then looked up among the new
    // ones.
    blockDefinitionCombo->Opening.Add({this, [this] {
                                           SetBlockDefDataSource();
                                           SetCurrentComboBlock();
                                       }});
    blockDefinitionCombo->OnSelect.Add(Delegate<void(int, const std::shared_ptr<Norvex::IconListItem> &)>(
        this, &GenericDataBlockDataEditor::ChangeBlockDef));
    blockDataVariantInspector->OnBlockElementUpdate->Updated.Add(
        {this, &GenericDataBlockDataEditor::OnBlockDataUpdate});
}

void GenericDataBlockDataEditor::Initialize(const std::shared_ptr<Norvex::AbstractGenericDataField> &data,
                                            Action changed) {
    GenericAbstractDataEditor::Initialize(data, std::move(changed));
    boardInspectorConfig = PexlarConfig::Instance()->GetConfig<PexlarConfigBoardInspector>();
    // Assigned before the check, so that a field of another type also ends the editing of the
    // previous one.
    typedDataField = std::dynamic_pointer_cast<BlockField>(data);
    if (!typedDataField)
        return;
    SetCurrentComboBlock();
    // A new object for each field: edits in the inspector reach the field only when
    // OnBlockDataUpdate copies them, and whoever still holds the previous block's data doesn't see
    // this one.
    selectionInfo.selectedBlockData = std::make_shared<BlockData>(typedDataField->Value);
    selectionInfo.hostsideAsset = dynamic_cast<DataAsset *>(data->Options.HostsideAsset.Get());
    selectionInfo.tryBlockInPlaceUpdate = true;
    ShowVariants();
}

void GenericDataBlockDataEditor::ShowVariants() {
    if (!boardInspectorConfig)
        return;
    // OnBlockDataUpdate ignores updates raised during the setup, so merely showing a block neither
    // writes to the field nor reports a change.
    disableBlockDataUpdate = true;
    blockDataVariantInspector->Initialize(selectionInfo, *boardInspectorConfig, nullptr);
    disableBlockDataUpdate = false;
}

void GenericDataBlockDataEditor::SetBlockDefDataSource() {
    AbstractListViewBlockDataItem::SetBlockDefDataSource(blockDefinitionCombo.Get());
}

void GenericDataBlockDataEditor::SetCurrentComboBlock() {
    if (typedDataField)
        AbstractListViewBlockDataItem::ShowBlock(*blockDefinitionCombo, &typedDataField->Value);
}

void GenericDataBlockDataEditor::ChangeBlockDef(int32_t, const std::shared_ptr<Norvex::IconListItem> &desc) {
    const auto *const info = dynamic_cast<const BlockDefInfo *>(desc->DataAs<BoardElementInfo *>());
    // Choosing the current definition again must not go further, as that would clear the block's
    // data fields.
    if (!typedDataField || !info || info->definition == selectionInfo.selectedBlockData->blockDefinition)
        return;
    selectionInfo.selectedBlockData->blockDefinition = info->definition;
    // The data fields were filled in for the former definition. Variants and modifiers are kept.
    selectionInfo.selectedBlockData->dataFields.clear();
    // Comes before the copy to the field: if the setup changes the shared block, the field gets
    // that too, although OnBlockDataUpdate is switched off meanwhile.
    ShowVariants();
    typedDataField->Value = *selectionInfo.selectedBlockData;
    InvokeDataChangeEvent();
}

void GenericDataBlockDataEditor::OnBlockDataUpdate(GridCellInfo &,
                                                   BlockDataUpdateEvent::DirectEditModeState editModeState) {
    if (disableBlockDataUpdate || !typedDataField)
        return;
    // The field is kept current in every edit mode, but only a direct edit is reported as a
    // change.
    typedDataField->Value = *selectionInfo.selectedBlockData;
    if (editModeState == BlockDataUpdateEvent::DirectEditModeState::DirectEditActive)
        InvokeDataChangeEvent();
}

void GenericDataBlockDataEditor::Describe(TypeDescription<GenericDataBlockDataEditor> type) {
    type.Base<GenericAbstractDataEditor>()
        .Fields<&GenericDataBlockDataEditor::blockDefinitionCombo,
                &GenericDataBlockDataEditor::blockDataVariantInspector>();
}
DESCRIBED_TYPE(GenericDataBlockDataEditor, "LevelEditor.GenericDataBlockDataEditor")

// --- The weights of colours ---

void GenericDataDynamicColorWeightsEditor::OnCreated() {
    listView->OnDataChanged.Add({this, &GenericDataDynamicColorWeightsEditor::OnBlockDataChanged});
}

void GenericDataDynamicColorWeightsEditor::Initialize(const std::shared_ptr<Norvex::AbstractGenericDataField> &data,
                                                      Action changed) {
    GenericAbstractDataEditor::Initialize(data, std::move(changed));
    typedDataField = std::dynamic_pointer_cast<Norvex::GenericDataField<ParamData>>(data);
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    const MatchGame::BoardDefinition *const board = config ? config->FirstBoardDefinition() : nullptr;
    // The larger count wins: five colours with three stored weights give five rows, the last two
    // with weight 0, while four colours with six weights give six rows, so that no stored weight
    // is hidden.
    const size_t colors = std::max(board && board->colorSet ? board->colorSet->colors.size() : 0,
                                   typedDataField ? typedDataField->Value.colorWeights.size() : 0);
    // With the same number of rows the items are kept, and InitializeColorWeights overwrites their
    // values.
    if (size_t(listView->ItemsCount()) != colors) {
        auto items = std::make_shared<ListViewDynamicBlockWeightData::Items>();
        // Each row needs an object of its own, because InitializeColorWeights writes through the
        // pointers.
        for (size_t i = 0; i < colors; i++)
            items->Add(std::make_shared<ColorWeightItem::element_type>());
        listView->SetDataSource(std::move(items));
    }
    InitializeColorWeights();
    listView->UpdateItems();
}

void GenericDataDynamicColorWeightsEditor::InitializeColorWeights() {
    if (!typedDataField)
        return;
    const std::vector<int32_t> &weights = typedDataField->Value.colorWeights;
    // The shares need the total, hence two passes. Weights 1 and 3 with a third row lacking a
    // weight give a total of 4 and shares of 0.25, 0.75 and 0. The sum has 64 bits, so large
    // weights can't overflow it.
    int64_t total = 0;
    size_t index = 0;
    for (const ColorWeightItem &item : *listView->DataSource()) {
        *item = {.colorWeight = index < weights.size() ? weights[index] : 0, .colorPercent = 0};
        total += item->colorWeight;
        index++;
    }
    // Without a positive total the shares stay 0, which also avoids dividing by zero.
    if (total < 1)
        return;
    for (const ColorWeightItem &item : *listView->DataSource())
        item->colorPercent = float(item->colorWeight) / float(total);
}

void GenericDataDynamicColorWeightsEditor::OnBlockDataChanged(int32_t index, int32_t weight) {
    if (!typedDataField || index < 0 || index >= std::ssize(typedDataField->Value.colorWeights))
        return;
    typedDataField->Value.colorWeights[size_t(index)] = weight;
    // One new weight changes the total and so the share of other colours, which is why all rows
    // are refreshed and not just the edited one.
    InitializeColorWeights();
    listView->ForEachRow([](Norvex::DesktopRow &row) {
        // The cast isn't checked, so the list must contain only rows of this type.
        static_cast<ListViewDynamicBlockWeightComponent &>(row).PostDataChangeUpdate();
    });
    InvokeDataChangeEvent();
}

void GenericDataDynamicColorWeightsEditor::Describe(TypeDescription<GenericDataDynamicColorWeightsEditor> type) {
    type.Base<GenericAbstractDataEditor>().Fields<&GenericDataDynamicColorWeightsEditor::listView>();
}
DESCRIBED_TYPE(GenericDataDynamicColorWeightsEditor, "LevelEditor.GenericDataDynamicColorWeightsEditor")

}
