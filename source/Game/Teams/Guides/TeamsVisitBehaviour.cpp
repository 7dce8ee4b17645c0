#include "Game/Flow/IGameController.h"
#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Map/Screen/IslandPagination.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Keeps the game's flow in this state while the player visits the teams' page, since the next states need the map. The
// guide on that page sets the trigger "Affirmative", which ends the state. If there is no visit, this behaviour sets it
// at once.
class TeamsVisitBehaviour final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<TeamsVisitBehaviour> type) { type.Base<AnimatorBehaviour>(); }

private:
    void OnStateEntered(Animator &flow, const AnimatorStateInfo &) override {
        const IslandPagination *map = IslandPagination::Find();
        const auto pages = map ? map->GetComponentInChildren<IslandCanvasViewV2PageScrollerManager>(true) : nullptr;
        if (!pages || !pages->OnScrollToPageCustomControlProcess())
            flow.SetTrigger(GameControllerState::AFFIRMATIVE);
    }
};
DESCRIBED_TYPE(TeamsVisitBehaviour, "Tarrowby.TeamsVisitBehaviour")

}
