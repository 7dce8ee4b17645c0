#include "LevelEditor/Board/BlockDataVariantInspectorController.h"

#include "Engine/UI/Desktop/Foldouts.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Board/BoardEditingUtil.h"

namespace LevelEditor {

void BlockDataVariantInspectorController::OnCreated() {
    for (AbstractBoardElementInspectorController *const part :
         {static_cast<AbstractBoardElementInspectorController *>(variantsInspector.Get()),
          static_cast<AbstractBoardElementInspectorController *>(modifiersInspector.Get())})
        part->OnBlockElementUpdate->Updated.Add({this, &BlockDataVariantInspectorController::OnBlockDataUpdate});
    accordion->OnToggleItem.Add({this, &BlockDataVariantInspectorController::OnAccordionToggle});
}

void BlockDataVariantInspectorController::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config,
                                                     RectTransform *, AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, blockInspectorContainer.Get(), parentInspector);
    variantsInspector->Host()->SetActive(true);
    variantsInspector->Initialize(cell, config, blockInspectorContainer.Get());
    modifiersInspector->Host()->SetActive(true);
    modifiersInspector->Initialize(cell, config, nullptr);
    if (activeVariantsInspector) {
        activeVariantsInspector->ClickSelectedButton(true);
        activeVariantsInspector->EnableHotKeyAction();
    }
    SetDirectEdit();
}

// The element of the section that is opened is the one that is edited, also by digits.
void BlockDataVariantInspectorController::OnAccordionToggle(int32_t index) {
    const Norvex::Foldout *const section = accordion->Items()[size_t(index)].Get();
    if (!assetToEdit || !section || !section->IsOpen())
        return;
    activeVariantsInspector = section->Content()->GetComponentInChildren<VariantsInspectorController>(true);
    if (!activeVariantsInspector)
        return;
    activeVariantsInspector->ClickSelectedButton(true);
    activeVariantsInspector->EnableHotKeyAction();
}

void BlockDataVariantInspectorController::OnBlockDataUpdate(GridCellInfo &cell, DirectEditModeState state) {
    const MatchGame::BlockData &data = *cell.selectedBlockData;
    const BlockDefInfo *const info =
        editorConfig ? editorConfig->FindBlockDefInfo(data.blockDefinition.Get()) : nullptr;
    // Buttons show the looks that they stand for; this one stands for whatever the block's own inspectors make of it.
    if (info && info->unrollMethod == VariantUnrollMethod::Custom && cell.blockElementImage &&
        cell.cellTypePlacement == GridCellInfo::ECellType::Block)
        BoardEditingUtil::SetBoardElementImageSprite(
            *cell.blockElementImage,
            {.blockDefinition = data.blockDefinition, .variants = data.variants, .dataFields = data.dataFields});
    // The listener may put another one in its place.
    const std::shared_ptr<BlockDataUpdateEvent> event = OnBlockElementUpdate;
    event->Invoke(cell, state);
}

void BlockDataVariantInspectorController::HideAllBlockInspectors() {
    if (variantsInspector)
        variantsInspector->HideAllBlockElementInspectors();
}

void BlockDataVariantInspectorController::Describe(TypeDescription<BlockDataVariantInspectorController> type) {
    using Self = BlockDataVariantInspectorController;
    type.Base<AbstractBoardElementInspectorController>()
        .Fields<&Self::blockInspectorContainer, &Self::variantsInspector, &Self::modifiersInspector,
                &Self::accordion>();
}
DESCRIBED_TYPE(BlockDataVariantInspectorController, "LevelEditor.BlockDataVariantInspectorController")

}
