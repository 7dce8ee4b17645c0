#include "LevelEditor/Board/BoardInspectorController.h"

// The tabs beside the board.
namespace LevelEditor {

void BoardInspectorController::MainTabSelect(EMainTabs tab) { mainTabs->SelectTab(int32_t(tab)); }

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
    } else if (tab == EMainTabs::XRay)
        SetMode(ESelectMode::XRay);
    else if (tab == EMainTabs::Mechanics)
        UpdateEmbeddedConfigTabs();
    SwitchKeys();
}

}
