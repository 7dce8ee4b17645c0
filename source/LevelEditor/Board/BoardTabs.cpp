#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/VariantsInspectorController.h"

// The tabs beside the board.
namespace LevelEditor {

void BoardInspectorController::MainTabSelect(EMainTabs tab) { mainTabs->SelectTab(int32_t(tab)); }

bool BoardInspectorController::IsXRayShown() const {
    return EMainTabs(mainTabs->SelectedTabIndex()) == EMainTabs::XRay;
}

// What its fields choose from may have changed on another page. The look and the fields that it has stay.
void BoardInspectorController::RenewBrushChoices() {
    const BlockManagementSettings &ui = blockMgrSettings;
    const bool showsBlocks = EBlockElementTabs(ui.elementTabs->SelectedTabIndex()) == EBlockElementTabs::Blocks;
    if (postInited && showsBlocks && objPickerCellInfo.selectedBlockData->blockDefinition)
        ui.blockVariantsInspector->Initialize(objPickerCellInfo, *boardInspectorConfig,
                                              ui.blockInspectorContainer.Get(), this);
}

void BoardInspectorController::OnMainTabSelect(int32_t tabIdx) {
    if (!editor)
        return;
    const auto tab = EMainTabs(tabIdx);
    if (postInited) {
        SHARED_STATE().selectedTab = tab;
        SHARED_STATE().lastSetModeOp = false;
    }
    if (tab == EMainTabs::ObjectPicker && curSelectMode != ESelectMode::Place) {
        SetMode(ESelectMode::Place);
        OnBlockManagementTabSelect(blockMgrSettings.elementTabs->SelectedTabIndex());
    } else if (tab == EMainTabs::ObjectPicker)
        RenewBrushChoices();
    else if (tab == EMainTabs::XRay)
        SetMode(ESelectMode::XRay);
    else if (tab == EMainTabs::Mechanics)
        UpdateEmbeddedConfigTabs();
    SwitchKeys();
}

}
