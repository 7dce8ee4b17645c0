/*
 * Lets the user pick a block's variant by clicking a picture button whose name equals the
 * variant's name. A concrete inspector's Initialize calls Begin, then Bind for each button it
 * offers, then End, and this order matters: Begin empties the button list that Bind fills, and End
 * needs the button that Bind recognized as the current variant. A click runs SelectBlock, which
 * writes the choice into the cell, recolors the bound buttons and reports the update with an
 * angle. Fruit rolls and conveyor belts differ in which buttons they bind, their colors, and the
 * angle and display flag.
 */
#include "LevelEditor/Board/Elements/DrawnVariantInspectors.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "LevelEditor/Board/BoardEditingUtil.h"

#include <algorithm>

namespace LevelEditor {

using MatchGame::VariantDefinition;
using FruitRoll = FruitRollInspectorController;
using ConveyorBelt = ConveyorBeltInspectorController;

// --- The common base ---

void DrawnVariantInspector::Begin(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                                  AbstractInspectorController *parentInspector) {
    AbstractBoardElementInspectorController::Initialize(cell, config, container, parentInspector);
    // Both members still hold the buttons of the previous cell if the inspector is initialized
    // again.
    buttonList.clear();
    present = nullptr;
}

void DrawnVariantInspector::Bind(Button &button) {
    const MatchGame::BlockData &data = *assetToEdit->selectedBlockData;
    const auto &variants = data.blockDefinition->VariantDefinitions();
    const auto variant =
        std::ranges::find_if(variants, [&](const auto &known) { return known->Name() == button.Host()->Name(); });
    // A button that matches no variant keeps its own click handlers and isn't recolored later.
    if (variant == variants.end())
        return;
    MatchGame::BlockData choice;
    choice.blockDefinition = data.blockDefinition;
    choice.variants = BoardEditingUtil::CreateBlockVariantDataList((*variant)->index, {}, DisplayFlagOf(**variant));
    BoardEditingUtil::SetBoardElementButtonGraphic(button, choice);
    // Without this, each new Initialize would add another handler, and one click would also apply
    // choices from earlier cells.
    button.Clicked.Clear();
    // The choice is captured by value because the local is gone by the time of the click, while
    // the button is referred to in place.
    button.Clicked.Add(
        {this, [this, &button, choice] { SelectBlock(button, *choice.blockDefinition, choice.variants); }});
    buttonList.emplace_back(&button);
    // Only the cell's first variant is compared, and the first button that fits is kept.
    if (!present && !data.variants.empty() && data.variants.front().variantIndex == (*variant)->index)
        present = &button;
}

void DrawnVariantInspector::End() {
    // Clicking runs the same path as a user's choice, so it also writes the variant back and sends
    // an update. If no bound button fits, the cell keeps its variant and no button is marked.
    if (present)
        present->Click();
    SetDirectEdit();
}

void DrawnVariantInspector::SelectBlock(Button &button, MatchGame::BlockDefinition &definition,
                                        const std::vector<MatchGame::BlockVariantData> &variants) {
    assetToEdit->cellTypePlacement = GridCellInfo::ECellType::Block;
    assetToEdit->selectedBlockData->blockDefinition = &definition;
    assetToEdit->selectedBlockData->variants = variants;
    // Goes over all bound buttons, so that the one chosen before loses its mark.
    for (const Ref<Button> &each : buttonList) {
        if (Graphic *const graphic = each->TargetGraphic())
            graphic->SetColor(each == &button ? look.chosen : look.other);
    }
    InvokeUpdate(AngleFor(button));
}

void DrawnVariantInspector::Describe(TypeDescription<DrawnVariantInspector> type) {
    type.Base<AbstractBoardElementInspectorController>();
}
DESCRIBED_TYPE(DrawnVariantInspector, "LevelEditor.DrawnVariantInspector")

// --- Fruit rolls ---

bool FruitRoll::IsCorner(std::string_view name) {
    constexpr std::string_view DIRECTIONS[] = {"Up", "Left", "Down", "Right"};
    // Counts how many of the four words occur, case-sensitively: "UpLeft" has two and is a corner,
    // "Up" has one and isn't. A word that occurs twice counts once.
    return std::ranges::count_if(DIRECTIONS, [&](auto word) { return name.find(word) != std::string_view::npos; }) > 1;
}

void FruitRoll::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                           AbstractInspectorController *parentInspector) {
    Begin(cell, config, container, parentInspector);
    for (const ContainerInfo &info : containerList) {
        for (Button *const button : info.container->GetComponentsInChildren<Button>()) {
            // An excluded corner is hidden, disabled and never bound, so End can't preselect it
            // even if the cell holds that variant.
            if (info.excludeCorners && IsCorner(button->Host()->Name())) {
                if (Graphic *const graphic = button->TargetGraphic())
                    graphic->SetEnabled(false);
                button->SetEnabled(false);
            } else
                Bind(*button);
        }
    }
    End();
}

float FruitRoll::AngleFor(const Button &button) const {
    const float angle = updateButtonAngles ? button.GetTransform()->LocalEulerAngles().z : 0;
    // Turns a negative angle into its positive equal by adding one full turn: -90 becomes 270.
    return angle < 0 ? angle + 360 : angle;
}

uint64_t FruitRoll::DisplayFlagOf(const VariantDefinition &variant) const {
    // The comparison converts to 1 for a variant of type Switch and to 0 for others.
    return variant.displayType == MatchGame::DisplayType::Switch;
}

void FruitRoll::ContainerInfo::Describe(TypeDescription<ContainerInfo> type) {
    type.Fields<&ContainerInfo::container, &ContainerInfo::excludeCorners>();
}
void FruitRoll::Describe(TypeDescription<FruitRoll> type) {
    type.Base<DrawnVariantInspector>().Fields<&FruitRoll::containerList, &FruitRoll::updateButtonAngles>();
}
DESCRIBED_TYPE(FruitRollInspectorController, "LevelEditor.FruitRollInspectorController")

// --- Conveyor belts ---

void ConveyorBelt::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                              AbstractInspectorController *parentInspector) {
    Begin(cell, config, container, parentInspector);
    // The buttons of all groups go into one list, so a choice in one group clears the mark in the
    // others.
    for (const Ref<RectTransform> &group : conveyorContainers) {
        for (Button *const button : group->GetComponentsInChildren<Button>())
            Bind(*button);
    }
    End();
}

void ConveyorBelt::Describe(TypeDescription<ConveyorBelt> type) {
    type.Base<DrawnVariantInspector>().Fields<&ConveyorBelt::conveyorContainers>();
}
DESCRIBED_TYPE(ConveyorBeltInspectorController, "LevelEditor.ConveyorBeltInspectorController")

}
