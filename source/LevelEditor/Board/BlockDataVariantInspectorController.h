#pragma once

#include "LevelEditor/Board/BlockModifierInspectorController.h"

namespace Norvex {
class Accordion;
}

namespace LevelEditor {

// Edits a whole block that stands on no board: its variants with their data, and its modifiers.
//
//     GridCellInfo cell;
//     cell.selectedBlockData = block;  // is changed in place
//     cell.tryBlockInPlaceUpdate = true;
//     inspector->OnBlockElementUpdate->Updated.Add({this, &Host::OnBlockDataUpdate});  // once
//     inspector->Initialize(cell, config, nullptr);  // needs no container
class BlockDataVariantInspectorController final : public AbstractBoardElementInspectorController {
public:
    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    void OnAccordionToggle(int32_t index);
    void OnBlockDataUpdate(GridCellInfo &cell, DirectEditModeState state);
    void HideAllBlockInspectors();

    static void Describe(TypeDescription<BlockDataVariantInspectorController> type);

protected:
    void OnCreated() override;

private:
    Ref<RectTransform> blockInspectorContainer;
    Ref<VariantsInspectorController> variantsInspector;
    Ref<BlockModifierInspectorController> modifiersInspector;
    // The inspector in the section that was opened last.
    Ref<VariantsInspectorController> activeVariantsInspector;
    Ref<Norvex::Accordion> accordion;
};

}
