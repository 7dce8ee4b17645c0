#pragma once

#include "Game/Levels/Mechanics/IPuzzleBlocks.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Breaks a group of touching blocks of one colour. Each block needs a Body2D, which tells what it touches.
class Physical2DCollapseMechanic final : public Component {
public:
    // An ICountSimulatorComponent.
    Ref<Component> countSimulatorComponent;
    std::string colorTrait;
    std::string hitPointTrait;
    Signal<Physical2DCollapseMechanic, PuzzleGame::IBlock *> onBlockCollapse;

    // Breaks this block and those of its colour around it. The component must be an IBlockController.
    void Collapse(Ref<Component> blockController);
    void DirectBreak(PuzzleGame::IBlock *block);

    static void Describe(TypeDescription<Physical2DCollapseMechanic> type);
};

}
