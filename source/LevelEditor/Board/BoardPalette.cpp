/*
 * Turns what the user picks in the palette into the brush, the one description of what the next
 * click places. Choosing a block, modifier or tile resets the brush, fills it and then hands it to
 * the inspector that offers its variants. The inspectors report back through OnBlockDataUpdate,
 * which edits the board directly if asked to and refreshes the button, the tool's icon and the
 * label. Blocks and modifiers share the same brush, so changing tabs selects the current item
 * again to rebuild it.
 */
#include "LevelEditor/Board/BoardPalette.h"

#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/VariantsInspectorController.h"

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

#include <ranges>

namespace LevelEditor {

using namespace MatchGame;

namespace {

using Item = std::shared_ptr<Norvex::IconListItem>;

// Lists what can be placed as a tile: the plain tile, a hole, and one tile for each spawner
// available to the asset. Each item owns its own TileData, which OnTileChosen reads back, so the
// type stored here and the type asked for there must match.
std::vector<Item> LooksOfTile(const DataAsset *asset, const PexlarConfigBoardInspector &config) {
    std::vector<Item> looks;
    const auto add = [&](std::string name, TileData tile) {
        looks.push_back(std::make_shared<Norvex::IconListItem>(
            std::move(name), config.tileEditSettings.iconOverride.Get(), std::make_shared<TileData>(std::move(tile))));
    };
    TileData hole;
    hole.isEmpty = true;
    add("Tile", {});
    add("Hole", hole);
    const auto spawners = BoardEditingUtil::GetAvailableSpawners<BoardEditingUtil::SpawnersByName>(asset);
    // Skips "<None>", which is the plain tile.
    for (const std::string &name : spawners.names | std::views::drop(1)) {
        TileData tile;
        // The names and the container come from the same call, so each name is looked up in the
        // container it belongs to.
        tile.spawnerFactory = spawners.container.at(name);
        add(name, tile);
    }
    return looks;
}

}

// The handlers are attached before the first block is selected, because that selection is what
// first fills the brush through OnBlockDefinitionChanged.
void BoardPalette::Begin() {
    using Self = BoardPalette;
    const BlockManagementSettings &ui = blockMgrSettings;
    for (VariantsInspectorController *const looks :
         {ui.blockVariantsInspector.Get(), ui.modifierVariantsInspector.Get()})
        Follow(*looks);
    ui.tileList->Selected.Add({this, &Self::OnTileChosen});
    FillPalette();
    for (Norvex::ListViewIconsWithFilter *const list :
         {ui.modifierDefinitionList.Get(), ui.blockDefinitionList.Get()}) {
        list->SetSelectionForced(true);
        // Selecting an item that is already selected has to run its handler again;
        // OnBlockManagementTabSelect and RenewSpawners depend on this.
        list->SetReselecting(true);
    }
    ui.modifierDefinitionList->Selected.Add({this, &Self::OnModifierDefinitionChanged});
    ui.blockDefinitionList->Selected.Add({this, &Self::OnBlockDefinitionChanged});
    ui.blockDefinitionList->Select(0);
    SpellCheckBlocklist(boardInspectorConfig->blockList);
}

// Both variant inspectors report to the same method, which tells the brush from other cells by its
// address.
void BoardPalette::Follow(VariantsInspectorController &looks) {
    looks.takesDigits = false;
    looks.OnBlockElementUpdate->Updated.Add({this, &BoardPalette::OnBlockDataUpdate});
}

// Fills the lists of blocks and of modifiers. Selected elements stay selected.
void BoardPalette::FillPalette() {
    constexpr Vector2 iconSize(48, 48);
    const auto fill = [&](Norvex::ListViewIconsWithFilter &list, bool modifiers) {
        // The items are replaced below, so the selection is carried over by name and not by index
        // or pointer.
        const Item chosen = list.SelectedItem();
        list.SetOriginalItems(boardInspectorConfig->GetBoardElementList(ElementSettingFlags::Placeable, modifiers, true,
                                                                        !modifiers, iconSize));
        // The new items replace the filtered ones, so the text in the search field is applied
        // again. If the chosen item does not pass the filter, it is not selected again.
        list.Filter(list.Search());
        if (chosen && list.FindItem(chosen->name) >= 0)
            list.Select(list.FindItem(chosen->name), false);
    };
    fill(*blockMgrSettings.modifierDefinitionList, true);
    fill(*blockMgrSettings.blockDefinitionList, false);
}

void BoardPalette::RenewSpawners() {
    // The list of tiles still shows the old spawners. Selecting the current block again refills it.
    if (blockMgrSettings.tileList->Host()->IsActiveSelf())
        OnBlockManagementTabSelect(int32_t(EBlockElementTabs::Blocks));
    ShowBrush();
}

// Checks both the names that have a rule and the names inside the rules, in the blacklist and the
// whitelist. A name passes if it is that of the tile entry or of a placeable block or modifier;
// each other name brings up a message.
void BoardPalette::SpellCheckBlocklist(const Blocklist &blocklist) const {
    const auto check = [&](const std::string &name) {
        // Compares the names of definitions, as the block list has these. The palette may show other names.
        const auto isAmong = [&](const auto &elements) {
            return std::ranges::any_of(elements, [&](const BoardElementInfo &info) {
                // The definition is tested first, since entries without one have no name to
                // compare.
                return info.Definition() && info.Definition()->Name() == name &&
                       info.IsSettingEnabled(ElementSettingFlags::Placeable);
            });
        };
        if (name != boardInspectorConfig->tileEditSettings.nameOverride &&
            !isAmong(boardInspectorConfig->blockDefinitions) && !isAmong(boardInspectorConfig->modifierDefinitions))
            editorConfig->ShowNotifyAutohide("Entry " + name + " does not exist in blocklist", 3,
                                             Norvex::NotifySequence::None, Norvex::InfoType::Error);
    };
    for (const Blocklist::Names *const names : {&blocklist.blacklist, &blocklist.whitelist}) {
        for (const auto &[name, others] : *names) {
            check(name);
            std::ranges::for_each(others, check);
        }
    }
}

void BoardPalette::OnBlockManagementTabSelect(int32_t tabIdx) {
    const BlockManagementSettings &ui = blockMgrSettings;
    const auto tab = EBlockElementTabs(tabIdx);
    Norvex::ListViewIconsWithFilter *const list = tab == EBlockElementTabs::Blocks ? ui.blockDefinitionList.Get()
                                                  : tab == EBlockElementTabs::Modifiers
                                                      ? ui.modifierDefinitionList.Get()
                                                      : nullptr;
    // Other tabs have no list here and leave the brush as it is, and so does a list without a
    // selection.
    if (list && list->SelectedIndex() >= 0)
        list->Select(list->SelectedIndex());
}

// Handles the tile entry and real blocks alike, since both stand in one list. For the tile entry
// it opens the list of tiles; for a block it stores the definition in the brush.
void BoardPalette::OnBlockDefinitionChanged(int index) {
    const BlockManagementSettings &ui = blockMgrSettings;
    BoardElementInfo *const info = (*ui.blockDefinitionList->DataSource())[index]->DataAs<BoardElementInfo *>();
    ui.blockDefinitionList->ScrollTo(index);
    // Held before the reset, so that choosing the tile entry again keeps the tile the brush had,
    // for example a hole, instead of going back to the plain one.
    std::shared_ptr<TileData> tile = brush.selectedTileModel;
    brush.ResetBlockElementData(true);
    // The type of the entry tells the tile from a block; the cast gives null for a block.
    const bool isTile = dynamic_cast<TileEditSettings *>(info);
    ui.tileList->Host()->SetActive(isTile);
    if (isTile) {
        brush.selectedTileModel = tile ? std::move(tile) : std::make_shared<TileData>();
        ui.tileList->SetDataSource(
            std::make_shared<Norvex::IconList>(LooksOfTile(inspector->assetToEdit.Get(), *boardInspectorConfig)));
        // Scrolls again in the next frame, as the list of tiles has just made this list smaller.
        inspector->StartRoutine(inspector->WaitAndExecute(
            0, {this, [this, index] { blockMgrSettings.blockDefinitionList->ScrollTo(index); }}));
    } else
        brush.selectedBlockData->blockDefinition = dynamic_cast<BlockDefInfo &>(*info).definition;
    // Comes last because the inspector is set up from the brush, which must be complete by then.
    ui.blockVariantsInspector->Initialize(brush, *boardInspectorConfig, ui.blockInspectorContainer.Get(), inspector);
}

void BoardPalette::OnModifierDefinitionChanged(int index) {
    const BlockManagementSettings &ui = blockMgrSettings;
    // The cast is to a reference, so an entry of another type in this list would throw
    // std::bad_cast instead of being ignored.
    const auto &info = dynamic_cast<const ModifierDefInfo &>(
        *(*ui.modifierDefinitionList->DataSource())[index]->DataAs<BoardElementInfo *>());
    brush.ResetBlockElementData(true);
    // The brush holds exactly this one modifier and no block of its own, so an earlier choice of
    // block does not get placed with it.
    brush.selectedBlockData->modifiers = {BoardEditingUtil::CreateBlockModifierData(*info.definition, 0, -1)};
    ui.modifierVariantsInspector->Initialize(brush, *boardInspectorConfig, ui.modifierInspectorContainer.Get(),
                                             inspector);
}

void BoardPalette::OnTileChosen(int index) {
    const BlockManagementSettings &ui = blockMgrSettings;
    // Copies the tile, so that later changes to the brush do not alter the item in the list.
    brush.selectedTileModel =
        std::make_shared<TileData>(*(*ui.tileList->DataSource())[index]->DataAs<std::shared_ptr<TileData>>());
    ui.blockVariantsInspector->Initialize(brush, *boardInspectorConfig, ui.blockInspectorContainer.Get(), inspector);
}

void BoardPalette::RenewBrushChoices() {
    const BlockManagementSettings &ui = blockMgrSettings;
    const bool showsBlocks = EBlockElementTabs(ui.elementTabs->SelectedTabIndex()) == EBlockElementTabs::Blocks;
    // Does nothing while a tile or modifier is on the brush, as neither sets a block definition,
    // or before the inspector is ready.
    if (inspector->PostInited() && showsBlocks && brush.selectedBlockData->blockDefinition)
        ui.blockVariantsInspector->Initialize(brush, *boardInspectorConfig, ui.blockInspectorContainer.Get(),
                                              inspector);
}

// Called when a look is chosen, for the brush or for a cell that is edited directly. With direct
// editing the change goes to the board at once. Without it, choosing a look while removing
// switches to placing, so that the next click places the choice.
void BoardPalette::OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state) {
    using State = BlockDataUpdateEvent::DirectEditModeState;
    if (state == State::DirectEditActive) {
        // The X-ray view is refreshed only if the edit succeeded, as otherwise the cell still
        // holds what is shown.
        if (inspector->Edits().EditBoardElement(cell, ESelectMode::Place).NoError() &&
            inspector->SelectMode() == ESelectMode::XRay)
            inspector->XRay().Refresh();
    } else if (state == State::Disabled && inspector->SelectMode() == ESelectMode::Remove)
        inspector->SetMode(ESelectMode::Place);
    // Only the brush may change the tool's icon and the label; other cells update just their own
    // button.
    RefreshButtonBoardElementGraphic(cell, &cell == &brush);
}

void BoardPalette::RefreshButtonBoardElementGraphic(GridCellInfo &cell, bool updateSelectionMenuIcon) {
    Button *const button = cell.blockElementImage ? cell.blockElementImage->GetComponentInParent<Button>() : nullptr;
    // A cell may have no image, or an image outside a button, and then there is nothing to
    // refresh.
    if (!button)
        return;
    const BlockData &data = *cell.selectedBlockData;
    // Null if the cell holds no known block, as with a tile or a lone modifier. Its button then
    // keeps its graphic, but may still get a new variant name.
    const BlockDefInfo *const info = boardInspectorConfig->FindBlockDefInfo(data.blockDefinition.Get());
    if (info && info->unrollMethod == VariantUnrollMethod::Custom)
        BoardEditingUtil::SetBoardElementButtonGraphic(*button, data);
    if (cell.variantInspector)
        cell.variantInspector->SetButtonVariantName(*button, data, true);
    if (!updateSelectionMenuIcon)
        return;
    const Image &image = *cell.blockElementImage;
    // The rotation is passed along with the image, so that a look turned by 90 degrees appears
    // turned on the tool as well.
    inspector->Tools().ChangeSelectionIcon(ESelectMode::Place, image, image.GetTransform()->LocalEulerAngles().z);
    ShowBrush();
}

// Says beside the tool what a click places.
void BoardPalette::ShowBrush() {
    // A tile on the brush takes precedence over block data. In modes other than placing and X-ray
    // the text stays empty, which clears the label.
    const BlockData &data = *brush.selectedBlockData;
    const TileData *const tile = brush.selectedTileModel.get();
    std::string text;
    if (inspector->SelectMode() == ESelectMode::Place && tile)
        text = tile->isEmpty ? "Hole" : tile->spawnerFactory ? "Tile with " + tile->spawnerFactory->Name() : "Tile";
    else if (inspector->SelectMode() == ESelectMode::Place) {
        const BoardElementInfo *info = boardInspectorConfig->FindBlockDefInfo(data.blockDefinition.Get());
        // The modifier gives the name only if no block does, and only the first modifier is asked.
        // The name is followed by a colon and the look; without a known element the look stands
        // alone.
        if (!info && !data.modifiers.empty())
            info = boardInspectorConfig->FindModifierDefInfo(data.modifiers.front().modifierDefinition.Get());
        text = (info ? info->Name() + ": " : "") + VariantsInspectorController::DescribeLook(data);
    } else if (inspector->SelectMode() == ESelectMode::XRay)
        text = "Click a cell to see what stands there";
    brushLabel->SetText(text);
}

void BoardPalette::BlockManagementSettings::Describe(TypeDescription<BlockManagementSettings> type) {
    using Self = BlockManagementSettings;
    type.Fields<&Self::elementTabs, &Self::blockDefinitionList, &Self::blockVariantsInspector,
                &Self::blockInspectorContainer, &Self::modifierDefinitionList, &Self::modifierVariantsInspector,
                &Self::modifierInspectorContainer, &Self::tileList>();
}
void BoardPalette::Describe(TypeDescription<BoardPalette> type) {
    type.Base<Component>()
        .Fields<&BoardPalette::blockMgrSettings, &BoardPalette::brushLabel>()
        .Methods<&BoardPalette::OnBlockManagementTabSelect>();
}
DESCRIBED_TYPE(BoardPalette, "LevelEditor.BoardPalette")

}
