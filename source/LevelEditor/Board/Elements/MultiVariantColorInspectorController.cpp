/*
 * Lets the user pick a variant for each part of a block and writes the choice straight into the
 * block. The combo boxes, the parts and the first entries of the block's variants correspond by
 * index. Initialize fills the combo boxes, extends the variants until each part has one, and then
 * selects the current ones. A later selection rebuilds the variant of its part and, unless direct
 * editing is inactive, loads that part into the single inspector that all parts share.
 */
#include "LevelEditor/Board/Elements/MultiVariantColorInspectorController.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include <algorithm>

namespace LevelEditor {

using ColorInspector = MultiVariantColorInspectorController;
using MatchGame::BlockVariantData;
using MatchGame::VariantDefinition;

void ColorInspector::OnCreated() {
    for (const Ref<Norvex::ComboBox> &combo : colorCombos)
        combo->OnSelect.Add(Delegate(this, &ColorInspector::OnColorChanged));
    // There is one part per combo box, so this count bounds the loops in Initialize and must be
    // set before it runs.
    NUM_DATA_SOURCES = int32_t(colorCombos.size());
}

void ColorInspector::OnDestroyed() {
    for (const Ref<Norvex::ComboBox> &combo : colorCombos) {
        if (combo)
            combo->OnSelect.Remove(Delegate(this, &ColorInspector::OnColorChanged));
    }
    // The inspector is created on the first call of ShowSubInspectors, so there may be none to
    // clean up.
    if (!variantBlockDataInspectorInstance)
        return;
    variantBlockDataInspectorInstance->VariantListView().Selected.Remove(
        Delegate(this, &ColorInspector::OnSelectVariant));
    Destroy(variantBlockDataInspectorInstance->Host());
    variantBlockDataInspectorInstance = nullptr;
}

void ColorInspector::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                                AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    MatchGame::BlockData &data = *cell.selectedBlockData;
    const auto &definitions = data.blockDefinition->VariantDefinitions();
    for (int32_t part = 0; part < NUM_DATA_SOURCES; ++part) {
        std::vector<Item> items;
        for (const Ref<VariantDefinition> &variant : definitions) {
            // A variant with fewer data entries than parts gets an item without an icon. It isn't
            // skipped, as the positions in the list must equal those in definitions for the
            // selection below.
            const auto view = part < std::ssize(variant->data) ? variant->data[size_t(part)].view : nullptr;
            const auto *const renderer = view ? view->GetComponentInChildren<SpriteRenderer>(true) : nullptr;
            // The item's name carries the part number, because OnColorChanged receives the item
            // but not the combo box. It parses the name to find the part to change.
            auto item = std::make_shared<Norvex::IconListItem>(std::to_string(part),
                                                               renderer ? renderer->Sprite() : nullptr, variant);
            item->localizedName = variant->Name();
            items.push_back(std::move(item));
        }
        colorCombos[size_t(part)]->SetDataSource(std::make_shared<Norvex::IconList>(std::move(items)));
    }
    // Parts without a variant take over that of the first part: with three combo boxes, a block
    // with the single variant 5 becomes 5, 5, 5. Surplus variants are kept.
    const int32_t first = data.variants.empty() ? 0 : data.variants.front().variantIndex;
    while (std::ssize(data.variants) < NUM_DATA_SOURCES)
        data.variants.push_back(BoardEditingUtil::CreateBlockVariantData(first));
    for (int32_t part = 0; part < NUM_DATA_SOURCES; ++part) {
        BlockVariantData &variant = data.variants[size_t(part)];
        // Each part has its own bit: parts 0, 1 and 2 get the flags 1, 2 and 4.
        variant.displayFlag = GetDisplayFlagForVariantIdx(part);
        // The combo box needs a position, not the variant's index. If the definitions have the
        // indices 3 and 7, variant 7 selects item 1.
        const auto chosen =
            std::ranges::find_if(definitions, [&](const auto &known) { return known->index == variant.variantIndex; });
        if (chosen != definitions.end())
            colorCombos[size_t(part)]->SetSelectedIndex(int(chosen - definitions.begin()));
    }
    // The part last edited stays open when another block is shown. The inner max keeps the upper
    // bound at 0 without combo boxes, since std::clamp needs ordered bounds.
    lastVariantInspectorSet = std::clamp(lastVariantInspectorSet, 0, std::max(NUM_DATA_SOURCES - 1, 0));
    ShowSubInspectors(lastVariantInspectorSet, true);
    InvokeUpdate();
    SetDirectEdit();
}

void ColorInspector::ShowSubInspectors(int32_t partIndex, bool forceActive) {
    Ref<VariantBlockDataInspectorController> &fields = variantBlockDataInspectorInstance;
    if (!fields) {
        fields = Instantiate(variantBlockDataInspectorTemplate, boardElementInspectorContainer.Get());
        fields->VariantListView().Selected.Add(Delegate(this, &ColorInspector::OnSelectVariant));
    }
    // The instance outlives a single block, so it gets the current callback on each call.
    fields->OnBlockElementUpdate = OnBlockElementUpdate;
    if (forceActive) {
        fields->Host()->SetActive(true);
        fields->GetTransform()->SetParent(boardElementInspectorContainer.Get(), false);
    }
    fields->Initialize(*assetToEdit, *editorConfig, boardElementInspectorContainer.Get(), partIndex);
}

void ColorInspector::OnColorChanged(int itemIndex, const Item &description) {
    if (!assetToEdit || !description)
        return;
    const int32_t part = Parse<int32_t>(description->name);
    const VariantDefinition &chosen = *description->DataAs<Ref<VariantDefinition>>();
    BlockVariantData &variant = assetToEdit->selectedBlockData->variants[size_t(part)];
    // If the colour is the same as before, its fields keep their values.
    const std::vector<MatchGame::BlockDataField> fields =
        itemIndex == variant.variantIndex ? variant.dataFields : chosen.dataFields;
    // The variant is replaced as a whole, so its hit points come from the chosen definition even
    // if the colour stays the same. The fields were copied above because their source may be the
    // variant overwritten here.
    variant = BoardEditingUtil::CreateBlockVariantData(chosen.index, fields, GetDisplayFlagForVariantIdx(part),
                                                       chosen.data[size_t(part)].hp);
    if (directEditState == DirectEditModeState::DirectEditActive)
        lastVariantInspectorSet = part;
    // Passing false leaves the inspector's active state and parent alone, so one that was hidden
    // isn't brought back by a colour change.
    if (directEditState != DirectEditModeState::DirectEditInactive)
        ShowSubInspectors(part, false);
    InvokeUpdate();
}

void ColorInspector::Describe(TypeDescription<ColorInspector> type) {
    type.Base<AbstractBoardElementInspectorController>()
        .Fields<&ColorInspector::colorCombos, &ColorInspector::variantBlockDataInspectorTemplate>();
}
DESCRIBED_TYPE(MultiVariantColorInspectorController, "LevelEditor.MultiVariantColorInspectorController")

}
