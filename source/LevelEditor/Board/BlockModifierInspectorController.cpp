/*
 * Keeps the list of modifiers, the block's own modifiers and the shown stages in step. Changes to
 * the list go through SyncDataSourceToBlockData, which rewrites the block's modifiers and shows
 * the stages again. A chosen stage takes the opposite way: the variants inspector changes the
 * block, and FollowStage copies the result into the list's items. Both ways rely on a modifier
 * having the same index in the list and in the block.
 */
#include "LevelEditor/Board/BlockModifierInspectorController.h"

#include "Foundation/Describe.h"
#include "LevelEditor/Board/BoardEditingUtil.h"

namespace LevelEditor {

using MatchGame::ModifierData;

void BlockModifierInspectorController::OnCreated() {
    modifiersListView->OnDataChanged.Add({this, [this](const ModifierItem &) { SyncDataSourceToBlockData(); }});
    modifiersListView->Selected.Add({this, &BlockModifierInspectorController::OnListViewModifierChanged});
    // A modifier may have been selected before the handlers above were added, so its stages are shown now.
    OnListViewModifierChanged(modifiersListView->SelectedIndex());
}

void BlockModifierInspectorController::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config,
                                                  RectTransform *container,
                                                  AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, inspectorContainer.Get(), parentInspector);
    variantsInspector->Deactivate();
    // The variants inspector shares this inspector's event, so its listeners also hear of a chosen
    // stage. The comparison keeps FollowStage from being added again for each new cell, yet adds
    // it when the event object has been replaced.
    if (variantsInspector->OnBlockElementUpdate != OnBlockElementUpdate) {
        variantsInspector->OnBlockElementUpdate = OnBlockElementUpdate;
        OnBlockElementUpdate->Updated.Add({this, [this](GridCellInfo &, DirectEditModeState) { FollowStage(); }});
    }
    SetBlockDataModifierDataSource();
    if (modifiersListView->ItemsCount() > 0)
        modifiersListView->Select(0);
    SetDirectEdit();
}

void BlockModifierInspectorController::SetBlockDataModifierDataSource() {
    auto items = std::make_shared<ListViewBlockModifierData::Items>();
    // The items are copies. An edit in the list reaches the block only through
    // SyncDataSourceToBlockData.
    for (const ModifierData &modifier : assetToEdit->selectedBlockData->modifiers)
        items->Add(std::make_shared<ModifierData>(modifier));
    modifiersListView->SetDataSource(std::move(items));
}

void BlockModifierInspectorController::AddModifier() {
    const ModifierDefInfo *const info =
        editorConfig ? editorConfig->GetDefaultSpawnableDef<ModifierDefInfo>() : nullptr;
    // Without a configuration or a modifier that can be added, the list stays as it is.
    if (!info || !info->definition)
        return;
    modifiersListView->DataSource()->Add(
        std::make_shared<ModifierData>(BoardEditingUtil::CreateBlockModifierData(*info->definition, 0, -1)));
    // Must come before Select: the stages are shown by an index into the block's modifiers, and
    // the new one has to exist there first.
    SyncDataSourceToBlockData();
    modifiersListView->Select(modifiersListView->ItemsCount() - 1);
}

void BlockModifierInspectorController::DeleteModifier() {
    if (modifiersListView->SelectedIndex() < 0)
        return;
    // The selection may differ after the removal, so the sync below reads it again and shows the
    // stages of that modifier, or none.
    modifiersListView->DataSource()->RemoveAt(modifiersListView->SelectedIndex());
    SyncDataSourceToBlockData();
}

void BlockModifierInspectorController::OnListViewModifierChanged(int32_t index) {
    // OnCreated calls this before there is a cell, and a negative index means that nothing is
    // selected.
    if (assetToEdit && index >= 0 && index < modifiersListView->ItemsCount())
        ShowStages(index);
}

void BlockModifierInspectorController::ShowStages(int32_t index) {
    // Showing the stages also selects one, which changes the modifier. So the modifiers are restored afterwards.
    std::vector<ModifierData> &modifiers = assetToEdit->selectedBlockData->modifiers;
    // A copy, not a reference, since the variants inspector writes into the same vector.
    const std::vector<ModifierData> before = modifiers;
    variantsInspector->modifierEditIdx = index;
    variantsInspector->Initialize(*assetToEdit, *editorConfig, inspectorContainer.Get());
    modifiers = before;
    // FollowStage may already have copied the temporary stage into the list, so the items are
    // filled again from the restored modifiers.
    FollowStage();
}

void BlockModifierInspectorController::FollowStage() {
    const std::vector<ModifierData> &modifiers = assetToEdit->selectedBlockData->modifiers;
    const ListViewBlockModifierData::Items &items = *modifiersListView->DataSource();
    // Assigns into the existing items, which keeps the list's data source and its items in place.
    // The shorter side sets the limit: with 3 modifiers and 2 items, the first 2 are copied.
    for (size_t i = 0; i < modifiers.size() && int(i) < items.Count(); i++)
        *items[int(i)] = modifiers[i];
}

void BlockModifierInspectorController::SyncDataSourceToBlockData() {
    std::vector<ModifierData> modifiers;
    for (const ModifierItem &modifier : *modifiersListView->DataSource())
        modifiers.push_back(*modifier);
    assetToEdit->selectedBlockData->modifiers = std::move(modifiers);
    InvokeUpdate(0);
    // With nothing selected there are no stages to show, for example after the last modifier was
    // deleted.
    if (modifiersListView->SelectedIndex() < 0)
        variantsInspector->Deactivate();
    else
        ShowStages(modifiersListView->SelectedIndex());
}

void BlockModifierInspectorController::Describe(TypeDescription<BlockModifierInspectorController> type) {
    using Self = BlockModifierInspectorController;
    type.Base<AbstractBoardElementInspectorController>()
        .Fields<&Self::modifiersListView, &Self::inspectorContainer, &Self::variantsInspector>()
        .Methods<&Self::AddModifier, &Self::DeleteModifier>();
}
DESCRIBED_TYPE(BlockModifierInspectorController, "LevelEditor.BlockModifierInspectorController")

}
