#pragma once

#include "Hostside/Scene/Component.h"
#include "SecondEngine/Core/Block.h"

namespace PuzzleGame {

// A behaviour of a block's view, which gets the block from it.
class BlockViewComponent : public Component {
public:
    virtual void InitialSetup(const Block &block) = 0;

    static void Describe(TypeDescription<BlockViewComponent> type);
};

}
