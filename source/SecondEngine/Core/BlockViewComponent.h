#pragma once

#include "Hostside/Scene/Component.h"
#include "SecondEngine/Core/Block.h"

namespace PuzzleGame {

// A component on a block's view. The view tells it which block is shown.
class BlockViewComponent : public Component {
public:
    virtual void InitialSetup(const Block &block) = 0;

    static void Describe(TypeDescription<BlockViewComponent> type);
};

}
