#include "LevelEditor/Board/BoardKeys.h"

#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"

namespace LevelEditor {

void BoardKeys::Begin() {
    PexlarHotKeyManager *const keys = inspector->hotKeyManager.Get();
    if (!keys)
        return;
    constexpr std::string_view context = PexlarHotKeyMappingDefinition::CONTEXT_TOGGLEPLACEREMOVE;
    keys->RegisterContextAction(context, {{.funcName = "TogglePlaceRemove"}, inspector});
    keys->ActivateContext(context);
}

// Switches on the shortcuts that fit the selected tool and the open tab. This waits for the end of the frame, when both
// are final: shortcuts that are switched on and off again within one frame would stay on.
void BoardKeys::OnLateUpdate() {
    PexlarHotKeyManager *const keys = inspector ? inspector->hotKeyManager.Get() : nullptr;
    if (!keys)
        return;
    const ESelectMode mode = inspector->SelectMode();
    const auto tab = inspector->OpenTab();
    const std::pair place{int32_t(mode), int32_t(tab)};
    if (std::exchange(belongTo, place) == place)
        return;
    using Keys = PexlarHotKeyMappingDefinition;
    const bool removes = mode == ESelectMode::Remove;
    const bool chooses = !removes && mode != ESelectMode::Play;
    const bool picks = chooses && tab == BoardInspectorController::EMainTabs::ObjectPicker;
    const std::pair<std::string_view, bool> contexts[] = {{Keys::CONTEXT_VARIANTSELECTION, chooses},
                                                          {Keys::CONTEXT_BLOCKMAPPING, picks},
                                                          {Keys::CONTEXT_MODIFIERMAPPING, picks},
                                                          {Keys::CONTEXT_REMOVELAYERSELECT, removes}};
    for (const auto &[context, isActive] : contexts) {
        if (isActive)
            keys->ActivateContext(context);
        else
            keys->DeactivateContext(context);
    }
    // The inspector of a mechanic may have taken these keys, so they are registered again.
    keys->RegisterContextAction(Keys::CONTEXT_VARIANTSELECTION, {{.funcName = "ChooseLook"}, this});
}

// Chooses a look for the brush. While a cell is inspected, it chooses a look for the inspected element instead, if the
// element's inspector is visible.
void BoardKeys::ChooseLook(const std::string &digit) {
    const bool inspects = inspector->SelectMode() == ESelectMode::XRay;
    VariantsInspectorController *const looks =
        (inspects ? inspector->XRay().Cell() : inspector->Palette().Brush()).variantInspector.Get();
    if (looks && (inspects ? looks->Host()->IsActiveInHierarchy() : looks->Host()->IsActiveSelf()))
        looks->DoVariantShortCut(digit);
}

void BoardKeys::Describe(TypeDescription<BoardKeys> type) { type.Base<Component>().Methods<&BoardKeys::ChooseLook>(); }
DESCRIBED_TYPE(BoardKeys, "LevelEditor.BoardKeys")

}
