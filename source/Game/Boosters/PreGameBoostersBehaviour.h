#pragma once

#include "Engine/Utilities/StateActions.h"
#include "Game/Boosters/PreGameInventoryBoosterUIFlow.h"

namespace Tarrowby {

// On the state in which the boosters that were chosen before the level take effect. "FinishedPGBs" when they are done.
class PreGameBoostersBehaviour final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PreGameBoostersBehaviour> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    void OnFlowComplete();

    Ref<Norvex::AnimatorViewParameter> boosterSpawnParameter;

    Ref<Animator> flow;
    std::unique_ptr<PreGameInventoryBoosterUIFlow> preGameInventoryBoosterUIFlow;
};

}
