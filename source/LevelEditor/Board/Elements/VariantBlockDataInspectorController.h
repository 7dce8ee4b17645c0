#pragma once

#include "Engine/UI/Desktop/ListViewIcons.h"
#include "LevelEditor/Board/Elements/GenericDataFieldInspectorController.h"

namespace LevelEditor {

// Lists the variants of a block, and edits the data fields of the selected variant.
class VariantBlockDataInspectorController final : public AbstractBoardElementInspectorController {
public:
    // Whether any variant of the block has data fields.
    bool CanUse(const GridCellInfo &cell) const override;
    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    int32_t selectIdx);
    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    Norvex::ListViewString &VariantListView() const { return *variantListView; }

    static void Describe(TypeDescription<VariantBlockDataInspectorController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnSelectVariant(int index);
    void OnBlockDataUpdate(GridCellInfo &, DirectEditModeState) { InvokeUpdate(); }

    Ref<Norvex::ListViewString> variantListView;
    Ref<GenericDataFieldInspectorController> blockDataInspector;
    int32_t initialSelectIdx = 0;
};

}
