#pragma once

#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

#include "Engine/UI/Binding/ComponentDrivers.h"

namespace Tarrowby {

// Passes the climb's model to the components in its child objects that show the climb.
class BiscaneClimbComponentDriver final : public Norvex::AbstractComponentDriver<IBiscaneClimbQuestModel *> {
public:
    static void Describe(TypeDescription<BiscaneClimbComponentDriver> type);
};

}
