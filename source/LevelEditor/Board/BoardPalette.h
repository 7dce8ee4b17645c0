#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"
#include "LevelEditor/Board/BoardEditorPart.h"
#include "LevelEditor/Board/GridCellInfo.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/FilteredListView.h"

namespace LevelEditor {

class VariantsInspectorController;

// All that can be placed, and what a click places now: the brush.
class BoardPalette final : public BoardEditorPart {
public:
    enum class EBlockElementTabs : int32_t { Blocks = 0, Modifiers = 1, TilesSpawners = 2 };

    // Its looks stand below each list, and then the inspectors that belong to what is selected.
    struct BlockManagementSettings {
        Ref<Norvex::DesktopTabs> elementTabs;
        Ref<Norvex::ListViewIconsWithFilter> blockDefinitionList;
        Ref<VariantsInspectorController> blockVariantsInspector;
        Ref<RectTransform> blockInspectorContainer;
        Ref<Norvex::ListViewIconsWithFilter> modifierDefinitionList;
        Ref<VariantsInspectorController> modifierVariantsInspector;
        Ref<RectTransform> modifierInspectorContainer;
        // Tiles that are needed often.
        Ref<Norvex::ListViewIcons> tileList;
        static void Describe(TypeDescription<BlockManagementSettings> type);
    };

    void Begin() override;
    GridCellInfo &Brush() { return brush; }

    // Others can be placed now.
    void FillPalette();
    // So can other spawners.
    void RenewSpawners();
    // What its fields choose from may have changed on another page. The look and the fields that it has stay.
    void RenewBrushChoices();
    void ReselectElement() { OnBlockManagementTabSelect(blockMgrSettings.elementTabs->SelectedTabIndex()); }
    void ShowBrush();
    // What is chosen among these looks is placed, be it at once or with the next click.
    void Follow(VariantsInspectorController &looks);

    void OnBlockManagementTabSelect(int32_t tabIdx);
    void OnBlockDefinitionChanged(int index);
    void OnModifierDefinitionChanged(int index);
    void OnBlockDataUpdate(GridCellInfo &cell, BlockDataUpdateEvent::DirectEditModeState state);
    void RefreshButtonBoardElementGraphic(GridCellInfo &cell, bool updateSelectionMenuIcon);

    static void Describe(TypeDescription<BoardPalette> type);

private:
    // Tells of names in the block list that nothing has.
    void SpellCheckBlocklist(const Blocklist &blocklist) const;
    void OnTileChosen(int index);

    BlockManagementSettings blockMgrSettings;
    // Tells what a click places.
    Ref<Label> brushLabel;
    GridCellInfo brush;
};

}
