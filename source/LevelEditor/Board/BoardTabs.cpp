#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

// The tabs beside the board, and the keys that go with them and the tool.
namespace LevelEditor {

void BoardInspectorController::MainTabSelect(EMainTabs tab) { mainTabs->SelectTab(int32_t(tab)); }

bool BoardInspectorController::IsXRayInUse() const {
    return curSelectMode == ESelectMode::XRay || EMainTabs(mainTabs->SelectedTabIndex()) == EMainTabs::XRay;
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
    const auto tab = EMainTabs(tabIdx);
    if (tab == EMainTabs::Mechanics)
        UpdateEmbeddedConfigTabs();
    if (!editor)
        return;
    if (postInited) {
        SHARED_STATE().selectedTab = tab;
        SHARED_STATE().lastSetModeOp = false;
    }
    if (tab == EMainTabs::ObjectPicker && curSelectMode != ESelectMode::Place) {
        SetMode(ESelectMode::Place);
        OnBlockManagementTabSelect(blockMgrSettings.elementTabs->SelectedTabIndex());
    } else if (tab == EMainTabs::ObjectPicker)
        RenewBrushChoices();
    else if (tab == EMainTabs::XRay && curSelectMode != ESelectMode::XRay)
        SetMode(ESelectMode::XRay);
}

// --- Keys ---

// The digits choose what is removed, or else a look. Letters choose blocks where those are seen. Nothing is edited
// beside a game. This waits for the end of the frame, as what is switched on and off again in one stays on.
void BoardInspectorController::SwitchKeys() {
    const std::pair place(curSelectMode, EMainTabs(mainTabs->SelectedTabIndex()));
    if (!hotKeyManager || std::exchange(keysBelongTo, place) == place)
        return;
    using Keys = PexlarHotKeyMappingDefinition;
    const bool removes = curSelectMode == ESelectMode::Remove;
    const bool chooses = !removes && curSelectMode != ESelectMode::Play;
    const bool picks = chooses && place.second == EMainTabs::ObjectPicker;
    const std::pair<std::string_view, bool> contexts[] = {{Keys::CONTEXT_VARIANTSELECTION, chooses},
                                                          {Keys::CONTEXT_BLOCKMAPPING, picks},
                                                          {Keys::CONTEXT_MODIFIERMAPPING, picks},
                                                          {Keys::CONTEXT_REMOVELAYERSELECT, removes}};
    for (const auto &[context, isActive] : contexts) {
        if (isActive)
            hotKeyManager->ActivateContext(context);
        else
            hotKeyManager->DeactivateContext(context);
    }
    // The settings of a mechanic may have taken them.
    hotKeyManager->RegisterContextAction(Keys::CONTEXT_VARIANTSELECTION, {{.funcName = "ChooseLook"}, this});
}

// Of the brush, on whatever page, or of what is inspected: that is on the board, so it has to be seen.
void BoardInspectorController::ChooseLook(const std::string &digit) {
    const bool inspects = curSelectMode == ESelectMode::XRay;
    VariantsInspectorController *const looks = (inspects ? xRayCellInfo : objPickerCellInfo).variantInspector.Get();
    if (looks && (inspects ? looks->Host()->IsActiveInHierarchy() : looks->Host()->IsActiveSelf()))
        looks->DoVariantShortCut(digit);
}

}
