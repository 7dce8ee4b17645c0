#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"

namespace Hostside {
class Button;
}

namespace LevelEditor {

// Chooses the variant of a block by its picture: each button shows and selects the variant that has the button's name.
class DrawnVariantInspector : public AbstractBoardElementInspectorController {
public:
    static void Describe(TypeDescription<DrawnVariantInspector> type);

protected:
    struct Look {
        Color chosen;
        Color other;
    };
    explicit DrawnVariantInspector(const Look &look) : look(look) {}

    // Clears the list of buttons, which Bind then fills.
    void Begin(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
               AbstractInspectorController *parentInspector);
    void Bind(Button &button);
    // Marks the button of the cell's current variant, by clicking it. Call this after the last Bind.
    void End();

    // The angle by which the element's picture is turned.
    virtual float AngleFor(const Button &button) const { return 0; }
    virtual uint64_t DisplayFlagOf(const MatchGame::VariantDefinition &variant) const { return 0; }

private:
    void SelectBlock(Button &button, MatchGame::BlockDefinition &definition,
                     const std::vector<MatchGame::BlockVariantData> &variants);

    const Look look;
    std::vector<Ref<Button>> buttonList;
    Ref<Button> present;
};

class FruitRollInspectorController final : public DrawnVariantInspector {
public:
    struct ContainerInfo {
        Ref<RectTransform> container;
        // Whether the buttons for corners are switched off.
        bool excludeCorners = false;
        static void Describe(TypeDescription<ContainerInfo> type);
    };

    FruitRollInspectorController() : DrawnVariantInspector({Color::White, Color(0.5f, 0.5f, 0.5f, 1)}) {}

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;
    // Whether the variant is a corner: its name then has two directions.
    static bool IsCorner(std::string_view name);

    static void Describe(TypeDescription<FruitRollInspectorController> type);

protected:
    float AngleFor(const Button &button) const override;
    uint64_t DisplayFlagOf(const MatchGame::VariantDefinition &variant) const override;

private:
    std::vector<ContainerInfo> containerList;
    // Despite the name: whether the picture of the chosen element is turned by the same angle as its button.
    bool updateButtonAngles = false;
};

class ConveyorBeltInspectorController final : public DrawnVariantInspector {
public:
    ConveyorBeltInspectorController() : DrawnVariantInspector({Color(0, 1, 0, 1), Color::White}) {}

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;

    static void Describe(TypeDescription<ConveyorBeltInspectorController> type);

private:
    std::vector<Ref<RectTransform>> conveyorContainers;
};

}
