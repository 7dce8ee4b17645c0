/*
 * Joins the variants inspector and the modifiers inspector into one editor of a block. Initialize
 * hands both the same cell, so they work on the same block data. A change in either arrives in
 * OnBlockDataUpdate, which refreshes the block's picture where needed and passes the event on
 * through this inspector's own OnBlockElementUpdate. The accordion decides which variants
 * inspector is active, and that choice outlasts a change of cell.
 */
#include "LevelEditor/Board/BlockDataVariantInspectorController.h"

#include "Engine/UI/Desktop/Foldouts.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Board/BoardEditingUtil.h"

namespace LevelEditor {

void BlockDataVariantInspectorController::OnCreated() {
    // Subscribing here and not in Initialize adds the handler once, however many cells are shown
    // later.
    for (AbstractBoardElementInspectorController *const part :
         {static_cast<AbstractBoardElementInspectorController *>(variantsInspector.Get()),
          static_cast<AbstractBoardElementInspectorController *>(modifiersInspector.Get())})
        part->OnBlockElementUpdate->Updated.Add({this, &BlockDataVariantInspectorController::OnBlockDataUpdate});
    accordion->OnToggleItem.Add({this, &BlockDataVariantInspectorController::OnAccordionToggle});
}

void BlockDataVariantInspectorController::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config,
                                                     RectTransform *, AbstractInspectorController *parentInspector) {
    // The container parameter is ignored in favour of blockInspectorContainer. The parent
    // inspector goes to the base class only, not to the two parts.
    AbstractBoardElementInspectorController::Initialize(cell, config, blockInspectorContainer.Get(), parentInspector);
    variantsInspector->Host()->SetActive(true);
    variantsInspector->Initialize(cell, config, blockInspectorContainer.Get());
    modifiersInspector->Host()->SetActive(true);
    modifiersInspector->Initialize(cell, config, nullptr);
    // Null until a section with a variants inspector has been opened. Afterwards a new block is
    // edited in the section that was opened last, without another toggle.
    if (activeVariantsInspector) {
        activeVariantsInspector->ClickSelectedButton(true);
        activeVariantsInspector->EnableHotKeyAction();
    }
    SetDirectEdit();
}

// Called when a section is opened or closed. The element of the opened section is edited from then on, also by digit
// keys.
void BlockDataVariantInspectorController::OnAccordionToggle(int32_t index) {
    const Norvex::Foldout *const section = accordion->Items()[size_t(index)].Get();
    // A toggle can come before Initialize, when there is no cell yet. Closing a section returns
    // here too, so the inspector chosen before stays active.
    if (!assetToEdit || !section || !section->IsOpen())
        return;
    // A section without a variants inspector sets this to null, and the next Initialize then
    // selects no button.
    activeVariantsInspector = section->Content()->GetComponentInChildren<VariantsInspectorController>(true);
    if (!activeVariantsInspector)
        return;
    activeVariantsInspector->ClickSelectedButton(true);
    activeVariantsInspector->EnableHotKeyAction();
}

void BlockDataVariantInspectorController::OnBlockDataUpdate(GridCellInfo &cell, DirectEditModeState state) {
    const MatchGame::BlockData &data = *cell.selectedBlockData;
    // Without a configuration the picture is left as it is, but the event is still passed on
    // below.
    const BlockDefInfo *const info =
        editorConfig ? editorConfig->FindBlockDefInfo(data.blockDefinition.Get()) : nullptr;
    // With VariantUnrollMethod::Custom, only the block's first variant has a button. Its picture follows the changes
    // that the block's inspectors make.
    if (info && info->unrollMethod == VariantUnrollMethod::Custom && cell.blockElementImage &&
        cell.cellTypePlacement == GridCellInfo::ECellType::Block)
        BoardEditingUtil::SetBoardElementImageSprite(
            *cell.blockElementImage,
            {.blockDefinition = data.blockDefinition, .variants = data.variants, .dataFields = data.dataFields});
    // A listener may replace OnBlockElementUpdate, so the event is kept until the call ends.
    const std::shared_ptr<BlockDataUpdateEvent> event = OnBlockElementUpdate;
    event->Invoke(cell, state);
}

void BlockDataVariantInspectorController::HideAllBlockInspectors() {
    if (variantsInspector)
        variantsInspector->HideAllBlockElementInspectors();
}

void BlockDataVariantInspectorController::Describe(TypeDescription<BlockDataVariantInspectorController> type) {
    using Self = BlockDataVariantInspectorController;
    // activeVariantsInspector is left out, as it is set at run time by opening a section.
    type.Base<AbstractBoardElementInspectorController>()
        .Fields<&Self::blockInspectorContainer, &Self::variantsInspector, &Self::modifiersInspector,
                &Self::accordion>();
}
DESCRIBED_TYPE(BlockDataVariantInspectorController, "LevelEditor.BlockDataVariantInspectorController")

}
