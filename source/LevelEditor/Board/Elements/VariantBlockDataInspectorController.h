#pragma once

#include "Engine/UI/Desktop/ListViewIcons.h"
#include "LevelEditor/Board/Elements/GenericDataFieldInspectorController.h"

namespace LevelEditor {

// Lists the variants of a block, and edits what the selected one carries by itself.
class VariantBlockDataInspectorController final : public AbstractBoardElementInspectorController {
public:
    // Only where a variant has such fields.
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
