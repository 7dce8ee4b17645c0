#include "Game/Boosters/PreGameBoostersBehaviour.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Flow/IGameController.h"
#include "MatchGame/Presentation/IBoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void PreGameBoostersBehaviour::PerformAction(Animator &animator) {
    // Else the flow would come back here for ever.
    animator.SetBool(GameControllerState::HANDLED_PGBS, true);
    if (Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->IsGameOver())
        return animator.SetTrigger(GameControllerState::FINISHED_PGBS);
    flow = &animator;
    if (!preGameInventoryBoosterUIFlow)
        preGameInventoryBoosterUIFlow = std::make_unique<PreGameInventoryBoosterUIFlow>(boosterSpawnParameter);
    preGameInventoryBoosterUIFlow->Begin(Delegate(this, &PreGameBoostersBehaviour::OnFlowComplete));
}

void PreGameBoostersBehaviour::OnFlowComplete() {
    flow->SetTrigger(GameControllerState::FINISHED_PGBS);
    Services::Event()->Dispatch<PreGameBoostersFlowComplete>();
}

void PreGameBoostersBehaviour::Describe(TypeDescription<PreGameBoostersBehaviour> type) {
    type.Base<AbstractStateAction>().Field<&PreGameBoostersBehaviour::boosterSpawnParameter>("boosterSpawnParameter");
}
DESCRIBED_TYPE(PreGameBoostersBehaviour, "Tarrowby.PreGameBoostersBehaviour")

}
