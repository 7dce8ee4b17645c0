#include "Game/Map/Screen/StateRaycasters.h"

#include "Game/Flow/IGameController.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static bool FlowIsIn(const std::string &state) { return ServiceRef<IGameController>()->IsInState(state); }

void BlockadeRaycaster::OnCreated() { clickableStateList.emplace_back(GameControllerState::WAIT_FOR_INPUT_STATE); }

void BlockadeRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    if (!Services::Blockade()->IsBlocked(BlockadeType::Input) && std::ranges::any_of(clickableStateList, FlowIsIn))
        GraphicRaycaster::Raycast(screen, hits);
}

void GameControllerStateRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    if (requiredStateSet.empty() || std::ranges::any_of(requiredStateSet, FlowIsIn))
        GraphicRaycaster::Raycast(screen, hits);
}

void BlockadeRaycaster::Describe(TypeDescription<BlockadeRaycaster> type) {
    type.Base<GraphicRaycaster>().Fields<&BlockadeRaycaster::clickableStateList>();
}
void GameControllerStateRaycaster::Describe(TypeDescription<GameControllerStateRaycaster> type) {
    type.Base<GraphicRaycaster>();
}
DESCRIBED_TYPE(BlockadeRaycaster, "Tarrowby.BlockadeRaycaster")
DESCRIBED_TYPE(GameControllerStateRaycaster, "Tarrowby.GameControllerStateRaycaster")

}
