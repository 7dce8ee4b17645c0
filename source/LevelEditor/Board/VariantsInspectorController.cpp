/*
 * Shows buttons for the looks that the cell's selected block or modifier can have, or one for its
 * tile, and puts the chosen look into the cell. Initialize clears the old buttons, builds new ones
 * and clicks the one that matches the present data. That click, like a later one by the user or a
 * digit key, runs SelectBlock or SelectModifier, which mark the button, edit the cell's data and
 * swap the element's inspectors. The methods share assetToEdit, which is changed in place, and the
 * parent of blockSelector2D, which records the chosen button.
 */
#include "LevelEditor/Board/VariantsInspectorController.h"

#include "Engine/UI/Desktop/DesktopTooltip.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "LevelEditor/Workbench/SceneTree.h"

#include <algorithm>

namespace LevelEditor {

using CellType = GridCellInfo::ECellType;
using Unroll = VariantUnrollMethod;
using namespace MatchGame;

// --- Setup ---

void VariantsInspectorController::OnCreated() { ActivateObjectPickerBlockSelector(nullptr); }

// editorConfig is null if Initialize has never run, and then the clearing is skipped.
void VariantsInspectorController::OnDestroyed() {
    if (editorConfig)
        editorConfig->ClearAllBoardElementInspectors(GroupHash());
    editorConfig = nullptr;
}

void VariantsInspectorController::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config,
                                             RectTransform *container, AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    // If the page hasn't been seen yet, OnCreated hasn't been called, so the default height is read here.
    const auto *const layout = GetComponent<LayoutElement>();
    // Read just once, before SetHeight overwrites it. A later read could take a minimized height
    // for the default.
    if (layout && defaultHeight <= 0)
        defaultHeight = layout->Length(RectTransform::Axis::Vertical).preferred;
    Host()->SetActive(true);
    cell.variantInspector = this;
    // blockSelector2D may still sit below a button from the last call. It has to move back under
    // this object before DestroyChildren, or it would be destroyed together with that button.
    ActivateObjectPickerBlockSelector(nullptr);
    buttons.clear();
    PexlarUtils::DestroyChildren(*variantContainer);

    const BlockData &data = *cell.selectedBlockData;
    // One kind of element is shown, tried in the order block, modifier, tile. If none fits, there
    // are no buttons.
    if (Shows(Mode::Block) && data.blockDefinition)
        CreateBlockButtons();
    else if (Shows(Mode::Modifier) && modifierEditIdx < std::ssize(data.modifiers))
        CreateModifierButtons();
    else if (Shows(Mode::Tile) && cell.selectedTileModel)
        CreateTileButton();

    // Undoes a minimized height left by an earlier cell. The check below needs the finished
    // buttons, as it shrinks the page for a single one: a button 64 high gives 64 + 36 = 100.
    SetHeight(defaultHeight);
    if (cell.minimizeVariantInspector && buttons.size() == 1) {
        constexpr float nameHeight = 36;
        SetHeight(Layout::LengthOf(*buttons.front()->GetRectTransform(), RectTransform::Axis::Vertical).preferred +
                  nameHeight);
    }
    SetDirectEdit();
    // A null manager also makes Deactivate and EnableHotKeyAction leave the hot keys alone.
    hotKeyManager = takesDigits ? PexlarUtils::GetHotKeyManager(GetTransform()) : nullptr;
    if (hotKeyManager) {
        variantSelectAction = {{.funcName = "DoVariantShortCut"}, this};
        EnableHotKeyAction();
        hotKeyManager->ActivateContext(PexlarHotKeyMappingDefinition::CONTEXT_VARIANTSELECTION);
    }
}

void VariantsInspectorController::SetHeight(float height) {
    auto *const layout = GetComponent<LayoutElement>();
    if (!layout)
        return;
    // The length is read, changed and written back whole, so that its other members survive.
    LayoutLength length = layout->Length(RectTransform::Axis::Vertical);
    length.preferred = height;
    layout->SetLength(RectTransform::Axis::Vertical, length);
}

// Counterpart of Initialize: hides the page and gives up the hot key context if Initialize has
// entered it. The buttons stay until the next Initialize.
void VariantsInspectorController::Deactivate() {
    Host()->SetActive(false);
    ActivateObjectPickerBlockSelector(nullptr);
    if (!hotKeyManager)
        return;
    hotKeyManager->UnRegisterContextAction(PexlarHotKeyMappingDefinition::CONTEXT_VARIANTSELECTION);
    hotKeyManager->DeactivateContext(PexlarHotKeyMappingDefinition::CONTEXT_VARIANTSELECTION);
}

// --- The looks of an element ---

namespace {

// What a button stands for. A set bit in displayFlag means an entry of the variant's data, and hp
// is the hit points that go with the look.
struct LookStage {
    uint64_t displayFlag = 0;
    int32_t hp = 0;
};

// With these methods CreateBlockButtons ends its loop after the first variant, which is the one
// for any colour if the sorted list has one.
bool StopsAtFirstVariant(Unroll method) {
    return method == Unroll::Standard_OneVariant_First || method == Unroll::Standard_OneVariant_LastData ||
           method == Unroll::Custom;
}

std::vector<LookStage> ChoicesAmong(const std::vector<VariantData> &entries) {
    // Each combination of entries gets a button. With more than ten entries that would be over a thousand, so none are
    // made.
    constexpr size_t most = 10;
    std::vector<LookStage> stages;
    // Bit i of mask says whether entry i takes part. Counting starts at 1, as 0 would be a look
    // without entries. Entries of 1, 2 and 4 hit points give seven looks, and mask 5 has 1 + 4 = 5
    // points. The size is tested first because a shift by 64 or more would be undefined.
    for (uint64_t mask = 1; entries.size() <= most && mask < 1ull << entries.size(); mask++) {
        LookStage stage{mask};
        for (size_t i = 0; i < entries.size(); i++)
            stage.hp += mask >> i & 1 ? entries[i].hp : 0;
        stages.push_back(stage);
    }
    return stages;
}

// Returns a look for each entry of the variant's data. The look's hit points are the sum of the entries up to this one,
// or with DisplayType::Switch the entry's own.
std::vector<LookStage> StagesOf(const VariantDefinition &variant) {
    std::vector<LookStage> stages;
    int32_t total = 0;
    for (size_t i = 0; i < variant.data.size(); i++) {
        const int32_t hp = variant.data[i].hp;
        total += hp;
        // The remainder is taken before the shift, which keeps the shift below 64. Entry 64
        // therefore shares the bit of entry 0.
        const uint64_t bit = 1ull << i % 64;
        // For entries of 1, 1 and 2 hit points, Switch gives the flags 1, 2, 4 with 1, 1, 2
        // points. Parallel adds the lower bits and gives 1, 3, 7 with 1, 2, 4 points. Other types
        // have these same totals with a flag of 0.
        if (variant.displayType == DisplayType::Switch)
            stages.push_back({bit, hp});
        else
            stages.push_back({variant.displayType == DisplayType::Parallel ? bit | (bit - 1) : 0, total});
    }
    return stages;
}

// Narrows a variant's looks to those the unroll method wants. The data must not be empty, as its
// first or last look is taken without a check; SortedVariants sees to that.
std::vector<LookStage> StagesOf(const VariantDefinition &variant, Unroll method) {
    if (method == Unroll::VariantDataAsBitFlag)
        return ChoicesAmong(variant.data);
    if (method == Unroll::Custom)
        return {{1, variant.data.front().hp}};
    // If the looks have 1, 2 and 4 points, Standard keeps all three, Standard_OneVariant_First the
    // one with 1, and the two LastData methods the one with 4.
    const std::vector<LookStage> stages = StagesOf(variant);
    if (method == Unroll::Standard)
        return stages;
    if (method == Unroll::Standard_OneVariant_First)
        return {stages.front()};
    if (method == Unroll::Standard_AllVariant_LastData || method == Unroll::Standard_OneVariant_LastData)
        return {stages.back()};
    // Other methods get no looks here. For VariantDataFilledSingleItem, CreateBlockButtons makes
    // one button for all variants together instead.
    return {};
}

// The text may stand anywhere in the name, whereas DescribeLook asks for the exact name.
bool IsAny(const VariantDefinition &variant) {
    return variant.Name().find(VariantDefinition::ANY_VARIANT) != std::string::npos;
}

// Returns the block's variants in the order of their indices, after the one for any colour.
std::vector<const VariantDefinition *> SortedVariants(const BlockDefinition &block) {
    std::vector<const VariantDefinition *> variants;
    // Null entries and variants without data are left out, so that callers can rely on a first
    // entry.
    for (const Ref<VariantDefinition> &variant : block.VariantDefinitions()) {
        if (variant && !variant->data.empty())
            variants.push_back(variant.Get());
    }
    // The sort is stable, so variants with equal indices keep the order of the definition. A
    // variant for any colour with index 3 still comes before those with 0 and 1.
    std::ranges::stable_sort(variants, [](const VariantDefinition *a, const VariantDefinition *b) {
        return IsAny(*a) != IsAny(*b) ? IsAny(*a) : a->index < b->index;
    });
    return variants;
}

// The direct reference wins over the index, since CreateBlockButtons sets it when the index
// doesn't lead to the right variant. Callers must allow for null.
const VariantDefinition *VariantOf(const BlockDefinition &block, const BlockVariantData &data) {
    return data.variantDefinition ? data.variantDefinition.Get() : block.TryGetVariant(data.variantIndex);
}

// Whether both stand for the same look. Stages of a variant are compared only by their hit points, not by their display
// flags.
bool IsSameLook(const BlockDefinition &block, const BlockVariantData &a, const BlockVariantData &b) {
    const VariantDefinition *const variant = VariantOf(block, a);
    return variant == VariantOf(block, b) && a.hp == b.hp &&
           (a.displayFlag == b.displayFlag || (variant && variant->displayType == DisplayType::Serial));
}

}

// Goes by the first variant, or by the first modifier if there is no block with variants. A serial
// variant with several entries is described by its hit points, so 3 gives "3 layers"; others go by
// their name. The text is empty if no variant is found.
std::string VariantsInspectorController::DescribeLook(const BlockData &data) {
    const VariantDefinition *variant = nullptr;
    int32_t hp = 0;
    if (data.blockDefinition && !data.variants.empty()) {
        variant = VariantOf(*data.blockDefinition, data.variants.front());
        hp = data.variants.front().hp;
    } else if (!data.modifiers.empty() && data.modifiers.front().modifierDefinition) {
        variant = data.modifiers.front().modifierDefinition->Variant();
        hp = data.modifiers.front().hp;
    }
    if (!variant)
        return "";
    const bool hasStages = variant->data.size() > 1 && variant->displayType == DisplayType::Serial;
    if (hasStages)
        return Format(hp == 1 ? "{0} layer" : "{0} layers", hp);
    return variant->Name() == VariantDefinition::ANY_VARIANT ? "any colour" : variant->Name();
}

// --- Buttons ---

void VariantsInspectorController::CreateBlockButtons() {
    BlockData &present = *assetToEdit->selectedBlockData;
    const Ref<BlockDefinition> definition = present.blockDefinition;
    // A copy, because ResetBlockElementData and the click at the end change the cell, while the
    // buttons have to be compared with what was chosen before.
    const std::vector<BlockVariantData> selected = present.variants;
    // Without an entry in the configuration there is no unroll method to go by, so no buttons are
    // made and the cell stays as it is.
    BlockDefInfo *const info = editorConfig->FindBlockDefInfo(definition.Get());
    if (!info)
        return;
    if (selected.empty())
        assetToEdit->ResetBlockElementData(false);
    if (present.dataFields.empty())
        present.dataFields = definition->dataFields;

    // The button to click at the end: the first one, until one with the cell's present look
    // replaces it. If several match, the last of them stays.
    Button *candidate = nullptr;
    const auto add = [&](std::vector<BlockVariantData> variants) {
        const bool isSelected = !selected.empty() && IsSameLook(*definition, variants.front(), selected.front());
        auto data = std::make_shared<BlockData>();
        data->blockDefinition = definition;
        data->variants = std::move(variants);
        Button *const button = CreateButton(data);
        // The handler shares ownership of data, so the look lives as long as the handler. info is
        // a plain pointer, so its entry must stay in place while the button can be clicked.
        button->Clicked.Add({this, [this, button, data, info] { SelectBlock(*button, data, *info); }});
        if (!candidate || isSelected)
            candidate = button;
    };
    std::vector<BlockVariantData> together;
    for (const VariantDefinition *const variant : SortedVariants(*definition)) {
        // If the cell already uses this variant, the buttons take over the cell's data fields, so
        // that choosing another stage doesn't put them back to the variant's own.
        const auto known = std::ranges::find(
            selected, variant, [&](const BlockVariantData &data) { return VariantOf(*definition, data); });
        const std::vector<BlockDataField> &fields = known == selected.end() ? variant->dataFields : known->dataFields;
        const auto create = [&](const std::vector<BlockDataField> &dataFields, const LookStage &stage) {
            BlockVariantData data =
                BoardEditingUtil::CreateBlockVariantData(variant->index, dataFields, stage.displayFlag, stage.hp);
            // The index isn't enough if the variant has none, or shares it with another variant. So the data also
            // refers to the variant itself.
            if (definition->TryGetVariant(variant->index) != variant) {
                // A negative index is stored as 0. Even if that belongs to another variant,
                // VariantOf looks at variantDefinition first.
                data.variantIndex = std::max(variant->index, 0);
                data.variantDefinition = const_cast<VariantDefinition *>(variant);
            }
            return data;
        };
        for (const LookStage &stage : StagesOf(*variant, info->unrollMethod))
            add({create(fields, stage)});
        // Collected, not shown at once: a block with three variants gets one button whose data
        // lists all three, each with flag 1 and the hit points of its first entry.
        if (info->unrollMethod == Unroll::VariantDataFilledSingleItem)
            together.push_back(create(variant->dataFields, {1, variant->data.front().hp}));
        if (StopsAtFirstVariant(info->unrollMethod))
            break;
    }
    if (!together.empty())
        add(std::move(together));
    // The first selection runs through the same handler as a user's click, so cell, selector and
    // inspectors are set up in one place. candidate is null if no button was made, which
    // ClickButton ignores.
    ClickButton(candidate, false);
}

void VariantsInspectorController::CreateModifierButtons() {
    // A copy, because clicking the candidate overwrites this place in the list.
    const ModifierData present = assetToEdit->selectedBlockData->modifiers[size_t(modifierEditIdx)];
    const VariantDefinition *const variant =
        present.modifierDefinition ? present.modifierDefinition->Variant() : nullptr;
    if (!variant)
        return;
    Button *candidate = nullptr;
    int32_t hp = 0;
    for (const VariantData &entry : variant->data) {
        // The points add up whatever the display type is: entries of 1, 1 and 2 give buttons with
        // 1, 2 and 4.
        hp += entry.hp;
        auto data = std::make_shared<BlockData>();
        data->modifiers = {BoardEditingUtil::CreateBlockModifierData(*present.modifierDefinition, 0, hp)};
        Button *const button = CreateButton(data);
        button->Clicked.Add({this, [this, button, data] { SelectModifier(*button, data); }});
        const bool isSelected =
            hp == present.hp && (variant->displayType == DisplayType::Serial || present.displayFlag == 0);
        if (!candidate || isSelected)
            candidate = button;
    }
    ClickButton(candidate, false);
}

// There is nothing to choose between, so the button gets no click handler and the steps of a
// selection are carried out directly.
void VariantsInspectorController::CreateTileButton() {
    Button *const button = Instantiate(blockButtonTemplate, variantContainer.Get());
    buttons.emplace_back(button);
    if (auto *const image = button->GetComponentInChildren<Image>(true)) {
        image->SetSprite(editorConfig->tileEditSettings.iconOverride.Get());
        button->SetTargetGraphic(image);
    }
    button->Host()->SetName("Tile");
    // Needs the target graphic and the name set above: the graphic becomes the cell's image, and
    // the name goes into the label.
    BecomeElement(CellType::Tile, *button);
    ShowInspectors(editorConfig->tileEditSettings, false);
    InvokeUpdate(0);
}

Button *VariantsInspectorController::CreateButton(const BlockDataItem &data) {
    Button *const button = Instantiate(blockButtonTemplate, variantContainer.Get());
    buttons.emplace_back(button);
    BoardEditingUtil::SetBoardElementButtonGraphic(*button, *data);
    // The label is left alone, as it shows the name of the chosen button, not of the one made
    // last.
    SetButtonVariantName(*button, *data, false);
    WriteOverlay(*button, data);
    if (auto *const tooltip = button->GetComponent<Norvex::DesktopTooltip>())
        tooltip->SetText(DescribeLook(*data));
    return button;
}

void VariantsInspectorController::WriteOverlay(Button &button, const BlockDataItem &data) {
    auto *const label = button.GetComponentInChildren<Label>(true);
    if (!label)
        return;
    // Cleared first, so that any text found after the call comes from the configured function and
    // not from the template.
    label->SetText("");
    const BlockDefInfo *const info =
        data->blockDefinition ? editorConfig->FindBlockDefInfo(data->blockDefinition->Name()) : nullptr;
    if (!info || !info->variantOverlayRPC.IsValid())
        return;
    const std::vector<Value> arguments{ToValue(label), Value::Box(data)};
    const Instance self = Instance::Of(*this);
    // A function with a namespace is called as a static one; without a namespace it is called as a
    // member of this controller.
    const PexlarError result = info->variantOverlayRPC.HasNamespace()
                                   ? info->variantOverlayRPC.ExecuteStatic(arguments)
                                   : info->variantOverlayRPC.ExecuteMember(self.Class(), self.Address(), arguments);
    // Success alone doesn't show the label: the function must also have left text in it.
    if (!result.NoError())
        result.ShowNotification(*PexlarConfig::Instance());
    else if (!label->Text().empty())
        label->Host()->SetActive(true);
}

// The host's name doubles as the text shown for the chosen button. A variant "Red" with 2 hit
// points, flag 3 and depth 1 gives "Red hp:2 df:3 L:1". Further variants or modifiers in the data
// don't appear in it.
void VariantsInspectorController::SetButtonVariantName(Button &button, const BlockData &data, bool updateLabel) {
    std::string name = "Tile";
    if (!data.variants.empty() && data.blockDefinition) {
        const BlockVariantData &first = data.variants.front();
        const VariantDefinition *const variant = VariantOf(*data.blockDefinition, first);
        name = Format("{0} hp:{1} df:{2} L:{3}", variant ? variant->Name() : "", first.hp, first.displayFlag,
                      data.blockDefinition->DefaultDepth());
    } else if (data.blockDefinition)
        name = data.blockDefinition->Name();
    else if (!data.modifiers.empty() && data.modifiers.front().modifierDefinition) {
        const ModifierData &first = data.modifiers.front();
        const VariantDefinition *const variant = first.modifierDefinition->Variant();
        name = Format("{0} hp:{1} df:{2}", variant ? variant->Name() : "", first.hp, first.displayFlag);
    }
    button.Host()->SetName(name);
    if (updateLabel && variantNameLabel)
        variantNameLabel->SetText(name);
}

// --- The chosen look ---

void VariantsInspectorController::ActivateObjectPickerBlockSelector(Button *button) {
    // Null hides the selector and parks it under this object. Otherwise it becomes a child of the
    // button, which is how ClickSelectedButton finds the choice again.
    if (blockSelector2D) {
        blockSelector2D->Host()->SetActive(button != nullptr);
        blockSelector2D->SetParent(button ? button->GetTransform() : GetTransform(), false);
    }
    if (variantNameLabel)
        variantNameLabel->SetText(button ? button->Host()->Name() : "");
}

// The common start of a selection. It removes the inspectors of the former choice, so it has to
// run before ShowInspectors, or the new ones would go as well. The image becomes null if the
// button's graphic is of another type.
void VariantsInspectorController::BecomeElement(CellType type, Button &button) {
    ActivateObjectPickerBlockSelector(&button);
    assetToEdit->cellTypePlacement = type;
    assetToEdit->blockElementImage = dynamic_cast<Image *>(button.TargetGraphic());
    HideAllBlockElementInspectors();
}

void VariantsInspectorController::SelectBlock(Button &button, const BlockDataItem &data, BlockDefInfo &info) {
    BecomeElement(CellType::Block, button);
    BlockData &present = *assetToEdit->selectedBlockData;
    const bool isCustom = info.unrollMethod == Unroll::Custom;
    // With Custom the variants are left to the element's inspectors, so a click must not overwrite
    // what the cell already holds. Nor does it raise an update below.
    if (!isCustom || !present.blockDefinition) {
        present.blockDefinition = data->blockDefinition;
        present.variants = data->variants;
    }
    if (isCustom && info.inspectorTemplates.empty())
        PexlarConfig::Instance()->ShowNotifyAutohide("Config Error: no inspectors set for Custom Variant Unrolling!");
    ShowInspectors(info, true);
    if (!isCustom)
        InvokeUpdate(0);
}

void VariantsInspectorController::SelectModifier(Button &button, const BlockDataItem &data) {
    std::vector<ModifierData> &modifiers = assetToEdit->selectedBlockData->modifiers;
    // Checked at the click, as the cell's modifiers may no longer be those the button was made
    // for.
    if (modifierEditIdx < 0 || modifierEditIdx >= std::ssize(modifiers) || data->modifiers.empty())
        return;
    BecomeElement(CellType::Modifier, button);
    modifiers[size_t(modifierEditIdx)] = data->modifiers.front();
    InvokeUpdate(0);
}

// Direct editing can be switched off for just the duration of the click. The handlers see the
// changed state, and afterwards the former one is put back.
void VariantsInspectorController::ClickButton(Button *button, bool disableDirectEdit) {
    if (!button)
        return;
    const DirectEditModeState before = directEditState;
    if (disableDirectEdit)
        directEditState = DirectEditModeState::Disabled;
    button->Click();
    if (disableDirectEdit)
        directEditState = before;
}

void VariantsInspectorController::ClickSelectedButton(bool disableDirectEdit) {
    // The chosen button isn't stored separately: it is the selector's parent. A hidden selector
    // means that nothing is chosen.
    if (blockSelector2D && blockSelector2D->Host()->IsActiveSelf())
        ClickButton(blockSelector2D->Parent()->GetComponent<Button>(), disableDirectEdit);
}

void VariantsInspectorController::EnableHotKeyAction() {
    if (hotKeyManager)
        hotKeyManager->RegisterContextAction(PexlarHotKeyMappingDefinition::CONTEXT_VARIANTSELECTION,
                                             variantSelectAction);
}

void VariantsInspectorController::DoVariantShortCut(const std::string &text) {
    const int32_t digit = Parse<int32_t>(text);
    // Digit 1 stands for the first button and 0 for the tenth, so 3 gives place 2 and 0 gives
    // place 9. A negative number becomes a huge size_t and fails the check below.
    const size_t place = size_t(digit == 0 ? 9 : digit - 1);
    if (place < buttons.size() && buttons[place]->IsInteractable())
        ClickButton(buttons[place].Get(), directEditState == DirectEditModeState::Disabled);
}

// --- The inspectors of the element ---

void VariantsInspectorController::HideAllBlockElementInspectors() {
    if (!boardElementInspectorContainer)
        return;
    // A copy of the list, as the loop removes children from it.
    const std::vector<Transform *> shown = boardElementInspectorContainer->Children();
    for (const Transform *const child : shown) {
        auto *const inspector = child->GetComponent<AbstractBoardElementInspectorController>();
        // Children that aren't inspectors, those marked alwaysShow and this controller itself stay
        // in the container.
        if (!inspector || inspector->alwaysShow || inspector == this)
            continue;
        // Hidden and detached, but not destroyed. This group's inspectors are cleared through
        // editorConfig in OnDestroyed.
        inspector->Host()->SetActive(false);
        inspector->GetTransform()->SetParent(nullptr, false);
    }
}

void VariantsInspectorController::ShowInspectors(BoardElementInfo &info, bool asksEach) {
    const auto *const inspectors = info.ShowInspectors(boardElementInspectorContainer.Get(), GroupHash());
    if (!inspectors)
        return;
    for (const auto &inspector : *inspectors) {
        // An inspector that can't handle this cell is taken out again. For the tile asksEach is
        // false, so its inspectors are all initialized without being asked.
        if (asksEach && !inspector->CanUse(*assetToEdit)) {
            inspector->Host()->SetActive(false);
            inspector->GetTransform()->SetParent(nullptr, false);
            continue;
        }
        // Set before Initialize, so that an update raised in there already reaches the listener.
        inspector->OnBlockElementUpdate = OnBlockElementUpdate;
        inspector->Initialize(*assetToEdit, *editorConfig, boardElementInspectorContainer.Get());
    }
}

// DoVariantShortCut is listed because the hot key action refers to it by its name as text;
// renaming the method means changing that text in Initialize, too.
void VariantsInspectorController::Describe(TypeDescription<VariantsInspectorController> type) {
    type.Base<AbstractBoardElementInspectorController>()
        .Fields<&VariantsInspectorController::variantContainer, &VariantsInspectorController::blockSelector2D,
                &VariantsInspectorController::variantNameLabel, &VariantsInspectorController::blockButtonTemplate,
                &VariantsInspectorController::editMode>()
        .Methods<&VariantsInspectorController::DoVariantShortCut>();
}
DESCRIBED_TYPE(VariantsInspectorController, "LevelEditor.VariantsInspectorController")

}
