#pragma once

#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"

namespace Hostside {
class Button;
}

namespace LevelEditor {

// For blocks that are chosen from a drawing: each button that has the name of a variant selects it.
class DrawnVariantInspector : public AbstractBoardElementInspectorController {
public:
    static void Describe(TypeDescription<DrawnVariantInspector> type);

protected:
    struct Look {
        Color chosen;
        Color other;
    };
    explicit DrawnVariantInspector(const Look &look) : look(look) {}

    // Forgets all buttons.
    void Begin(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
               AbstractInspectorController *parentInspector);
    void Bind(Button &button);
    // Clicks the one that the cell has.
    void End();

    // How far the picture of the element is turned.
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
        // Those of its buttons that are corners are switched off.
        bool excludeCorners = false;
        static void Describe(TypeDescription<ContainerInfo> type);
    };

    FruitRollInspectorController() : DrawnVariantInspector({Color::White, Color(0.5f, 0.5f, 0.5f, 1)}) {}

    void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                    AbstractInspectorController *parentInspector = nullptr) override;
    // A name with two directions.
    static bool IsCorner(std::string_view name);

    static void Describe(TypeDescription<FruitRollInspectorController> type);

protected:
    float AngleFor(const Button &button) const override;
    uint64_t DisplayFlagOf(const MatchGame::VariantDefinition &variant) const override;

private:
    std::vector<ContainerInfo> containerList;
    // The picture turns with the button.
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
