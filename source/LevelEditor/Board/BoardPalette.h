#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/BoardEditorPart.h"
#include "LevelEditor/Board/GridCellInfo.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/FilteredListView.h"

namespace LevelEditor {

class VariantsInspectorController;

// The lists of elements that can be placed, and the brush, which is what a click places now.
class BoardPalette final : public BoardEditorPart {
public:
    enum class EBlockElementTabs : int32_t { Blocks = 0, Modifiers = 1, TilesSpawners = 2 };

    // The controls of the palette: lists of elements, and below them the variants of the selected element and its
    // inspectors.
    struct BlockManagementSettings {
        Ref<Norvex::DesktopTabs> elementTabs;
        Ref<Norvex::ListViewIconsWithFilter> blockDefinitionList;
        Ref<VariantsInspectorController> blockVariantsInspector;
        Ref<RectTransform> blockInspectorContainer;
        Ref<Norvex::ListViewIconsWithFilter> modifierDefinitionList;
        Ref<VariantsInspectorController> modifierVariantsInspector;
        Ref<RectTransform> modifierInspectorContainer;
        // A plain tile, a hole, and a tile for each spawner.
        Ref<Norvex::ListViewIcons> tileList;
        static void Describe(TypeDescription<BlockManagementSettings> type);
    };

    void Begin() override;
    GridCellInfo &Brush() { return brush; }

    // Called when the choice of placeable elements has changed.
    void FillPalette();
    // Called when the spawners have changed.
    void RenewSpawners();
    // Called when the palette's tab is opened again, as other tabs can change what the brush's fields offer. The brush
    // keeps its look and field values.
    void RenewBrushChoices();
    void ReselectElement() { OnBlockManagementTabSelect(blockMgrSettings.elementTabs->SelectedTabIndex()); }
    void ShowBrush();
    // Applies each look that is chosen in the inspector `looks`: at once to an element on the board, or to the brush
    // for the next click.
    void Follow(VariantsInspectorController &looks);

    void OnBlockManagementTabSelect(int32_t tabIdx);
    void OnBlockDefinitionChanged(int index);
    void OnModifierDefinitionChanged(int index);
    void OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state);
    void RefreshButtonBoardElementGraphic(GridCellInfo &cell, bool updateSelectionMenuIcon);

    static void Describe(TypeDescription<BoardPalette> type);

private:
    // Shows an error for each name in the blocklist that belongs to no placeable element. The list says which elements
    // can share a cell.
    void SpellCheckBlocklist(const Blocklist &blocklist) const;
    void OnTileChosen(int index);

    BlockManagementSettings blockMgrSettings;
    // Says what a click places.
    Ref<Label> brushLabel;
    GridCellInfo brush;
};

}
