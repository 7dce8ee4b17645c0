/*
 * Fills a list with one row per variant of the selected block and points a field inspector at the
 * data fields of the chosen row. Control runs through events: Initialize selects a row, the list's
 * Selected event leads to OnSelectVariant, and that sets up blockDataInspector. Edits made there
 * come back as OnBlockElementUpdate and are passed on with InvokeUpdate.
 */
#include "LevelEditor/Board/Elements/VariantBlockDataInspectorController.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>

namespace LevelEditor {

using VariantInspector = VariantBlockDataInspectorController;
using Variants = std::vector<MatchGame::BlockVariantData>;

void VariantInspector::OnCreated() {
    variantListView->Selected.Add(Delegate(this, &VariantInspector::OnSelectVariant));
    blockDataInspector->OnBlockElementUpdate->Updated.Add(Delegate(this, &VariantInspector::OnBlockDataUpdate));
}
void VariantInspector::OnDestroyed() {
    // The list or the inspector can be gone by now, so each is checked on its own.
    if (variantListView)
        variantListView->Selected.Remove(Delegate(this, &VariantInspector::OnSelectVariant));
    if (blockDataInspector)
        blockDataInspector->OnBlockElementUpdate->Updated.Remove(Delegate(this, &VariantInspector::OnBlockDataUpdate));
}

bool VariantInspector::CanUse(const GridCellInfo &cell) const {
    return std::ranges::any_of(cell.selectedBlockData->variants,
                               [](const auto &variant) { return !variant.dataFields.empty(); });
}

void VariantInspector::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                                  int32_t selectIdx) {
    // Stays set, so a later call of the other overload starts at the same row.
    initialSelectIdx = selectIdx;
    Initialize(cell, config, container, nullptr);
}

void VariantInspector::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                                  AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    std::vector<std::string> rows;
    for (size_t i = 0; i < cell.selectedBlockData->variants.size(); ++i)
        rows.push_back("Variant" + std::to_string(i));
    // Taken before rows is moved away. It is -1 for a block without variants, and then nothing
    // gets selected.
    const int last = int(rows.size()) - 1;
    variantListView->SetDataSource(std::make_shared<Norvex::ListViewString::Items>(std::move(rows)));
    variantListView->SetReselecting(true);
    variantListView->Host()->SetActive(true);
    // With three variants, 5 selects row 2 and -1 selects row 0.
    if (last >= 0)
        variantListView->Select(std::clamp(initialSelectIdx, 0, last));
    SetDirectEdit();
}

void VariantInspector::OnSelectVariant(int index) {
    // Initialize shows the list again.
    if (!assetToEdit || index < 0 || index >= std::ssize(assetToEdit->selectedBlockData->variants))
        return variantListView->Host()->SetActive(false);
    // The fields are looked up each time, as the block may get another list of variants.
    blockDataInspector->DataFieldsOverride = [cell = assetToEdit, index = size_t(index)] {
        Variants &variants = cell->selectedBlockData->variants;
        // If index is 2 and the list has shrunk to two variants, the inspector gets null instead
        // of an address past the end.
        return index < variants.size() ? &variants[index].dataFields : nullptr;
    };
    blockDataInspector->Initialize(*assetToEdit, *editorConfig, boardElementInspectorContainer.Get());
}

void VariantInspector::Describe(TypeDescription<VariantInspector> type) {
    type.Base<AbstractBoardElementInspectorController>()
        .Fields<&VariantInspector::variantListView, &VariantInspector::blockDataInspector>();
}
DESCRIBED_TYPE(VariantBlockDataInspectorController, "LevelEditor.VariantBlockDataInspectorController")

}
