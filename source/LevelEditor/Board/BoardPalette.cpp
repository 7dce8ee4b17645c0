#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/ListViewBlockGoal.h"
#include "LevelEditor/Board/ListViewXRayBlocks.h"
#include "LevelEditor/Board/VariantsInspectorController.h"

// What can be placed.
namespace LevelEditor {

using namespace MatchGame;

namespace {

using Item = std::shared_ptr<Norvex::IconListItem>;
using Look = std::shared_ptr<GridCellInfo>;

std::vector<Item> LooksOfTile(const DataAsset *asset, const PexlarConfigBoardInspector &config) {
    std::vector<Item> looks;
    const auto add = [&](std::string name, TileData tile) {
        Look look = std::make_shared<GridCellInfo>();
        look->selectedTileModel = std::make_shared<TileData>(std::move(tile));
        looks.push_back(
            std::make_shared<Norvex::IconListItem>(std::move(name), config.tileEditSettings.iconOverride.Get(), look));
    };
    TileData hole;
    hole.isEmpty = true;
    add("Tile", {});
    add("Hole", hole);
    const auto spawners = BoardEditingUtil::GetAvailableSpawners<BoardEditingUtil::SpawnersByName>(asset);
    for (const auto &[name, spawner] : spawners.container) {
        TileData tile;
        tile.spawnerFactory = spawner;
        add(name, tile);
    }
    return looks;
}

}

void BoardInspectorController::ShowChoices() {
    selectionMenuManager->AddEventListeners({this, &BoardInspectorController::OnSelectionModeChanged},
                                            {this, &BoardInspectorController::OnLayerSelectChanaged},
                                            {this, &BoardInspectorController::OnCopyBlockAction},
                                            {this, &BoardInspectorController::OnPasteBlockAction},
                                            {this, &BoardInspectorController::OnCancelPasteBlockAction});
    selectionMenuManager->SetLayer(std::to_string(boardInspectorConfig->DefaultDepth()));
    SetMode(ESelectMode::Place);

    using Flags = ElementSettingFlags;
    constexpr Vector2 iconSize(48, 48);
    const auto elements = boardInspectorConfig->GetBoardElementList(Flags::Placeable, false, true, true, iconSize);
    const auto modifiers = boardInspectorConfig->GetBoardElementList(Flags::Placeable, true, false, false, iconSize);
    std::vector<Item> items = elements->Items();
    items.push_back(std::make_shared<Norvex::IconListItem>(std::string(Norvex::comboSeparator)));
    items.back()->isSeparator = true;
    items.insert(items.end(), modifiers->begin(), modifiers->end());
    blockDefinitionList->Selected.Add({this, &BoardInspectorController::OnElementChosen});
    variantList->Selected.Add({this, &BoardInspectorController::OnLookChosen});
    blockMgrSettings.blockVariantsInspector->OnBlockElementUpdate->Updated.Add(
        {this, &BoardInspectorController::OnBlockDataUpdate});
    xraySettings.variantsInspector->OnBlockElementUpdate->Updated.Add(
        {this, &BoardInspectorController::OnBlockDataUpdate});
    xraySettings.boardElementListView->Selected.Add({this, &BoardInspectorController::OnSelectXRayBlockItem});
    xraySettings.boardElementListView->DeleteClicked.Add({this, &BoardInspectorController::OnXRayDeleteBlockElement});
    blockGoalUISettings.blockGoalListView->OnDataChanged.Add({this, &BoardInspectorController::OnBlockGoalChanged});
    if (otherDataSettings.bmfListView)
        otherDataSettings.bmfListView->Selected.Add({this, &BoardInspectorController::OnBMFSelect});
    blockDefinitionList->SetDataSource(std::make_shared<Norvex::IconList>(std::move(items)));
    blockDefinitionList->SetSelectedIndex(0);
}

void BoardInspectorController::OnElementChosen(int index) {
    BoardElementInfo *const info = (*blockDefinitionList->DataSource())[index]->DataAs<BoardElementInfo *>();
    objPickerCellInfo.ResetBlockElementData(true);
    const bool isTile = dynamic_cast<TileEditSettings *>(info);
    variantList->Host()->SetActive(isTile);
    if (!isTile)
        return ShowVariants(*info);
    blockMgrSettings.blockVariantsInspector->Deactivate();
    variantList->SetDataSource(
        std::make_shared<Norvex::IconList>(LooksOfTile(assetToEdit.Get(), *boardInspectorConfig)));
    variantList->SetSelectedIndex(0);
    OnLookChosen(0);
}

void BoardInspectorController::ShowVariants(BoardElementInfo &info) {
    BlockData &data = *objPickerCellInfo.selectedBlockData;
    if (const auto *const modifier = dynamic_cast<const ModifierDefInfo *>(&info))
        data.modifiers = {BoardEditingUtil::CreateBlockModifierData(*modifier->definition, 0, -1)};
    else if (const auto *const block = dynamic_cast<const BlockDefInfo *>(&info))
        data.blockDefinition = block->definition;
    blockMgrSettings.blockVariantsInspector->Initialize(objPickerCellInfo, *boardInspectorConfig,
                                                        blockMgrSettings.blockInspectorContainer.Get(), this);
}

void BoardInspectorController::OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state) {
    using State = BlockDataUpdateEvent::DirectEditModeState;
    if (state == State::DirectEditActive) {
        if (EditBoardElement(cell, ESelectMode::Place).NoError() && curSelectMode == ESelectMode::XRay)
            SetXRayElementListDataSource(xRayCellInfo.gridPos);
    } else if (state == State::Disabled && curSelectMode == ESelectMode::Remove)
        SetMode(ESelectMode::Place);
}

void BoardInspectorController::OnLookChosen(int index) {
    if (index < 0 || index >= variantList->DataSource()->Count())
        return;
    const Look look = (*variantList->DataSource())[index]->DataAs<Look>();
    objPickerCellInfo.cellTypePlacement = look->cellTypePlacement;
    *objPickerCellInfo.selectedBlockData = *look->selectedBlockData;
    objPickerCellInfo.selectedTileModel = look->selectedTileModel;
    SetMode(ESelectMode::Place);
}

}
