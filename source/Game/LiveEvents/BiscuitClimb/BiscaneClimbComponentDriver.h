#pragma once

#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

#include "Engine/UI/Binding/ComponentDrivers.h"

namespace Tarrowby {

// Stands above the parts of a popup that show the climb.
class BiscaneClimbComponentDriver final : public Norvex::AbstractComponentDriver<IBiscaneClimbQuestModel *> {
public:
    static void Describe(TypeDescription<BiscaneClimbComponentDriver> type);
};

}
