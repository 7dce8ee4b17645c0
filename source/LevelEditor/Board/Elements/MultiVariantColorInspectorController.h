#pragma once

#include "Engine/UI/Desktop/ComboBox.h"
#include "LevelEditor/Board/Elements/VariantBlockDataInspectorController.h"

namespace LevelEditor {

// Edits blocks with several coloured parts. Shows a combo box for the colour of each part, and below them the fields of
// the selected part.
class MultiVariantColorInspectorController final : public AbstractBoardElementInspectorController {
public:
    using Item = std::shared_ptr<Norvex::IconListItem>;

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    // Shows the fields of this part of the block, and creates their inspector if necessary. With forceActive, an
    // inspector that was hidden is shown again.
    void ShowSubInspectors(int32_t partIndex, bool forceActive);
    static uint64_t GetDisplayFlagForVariantIdx(int32_t index) { return uint64_t(1) << index; }

    static void Describe(TypeDescription<MultiVariantColorInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnColorChanged(int itemIndex, const Item &description);
    void OnSelectVariant(int index) { lastVariantInspectorSet = index; }

    std::vector<Ref<Norvex::ComboBox>> colorCombos;
    Ref<VariantBlockDataInspectorController> variantBlockDataInspectorTemplate;
    Ref<VariantBlockDataInspectorController> variantBlockDataInspectorInstance;
    int32_t NUM_DATA_SOURCES = 0;
    int32_t lastVariantInspectorSet = 0;
};

}
