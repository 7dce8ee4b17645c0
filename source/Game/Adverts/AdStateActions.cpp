#include "Game/Adverts/IVideoAdService.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

// After a win: "Affirmative" where the player may watch a video for more, else "Negative".
STATE_ACTION(CanPlayPostLevelAdVideo, animator) {
    animator.ResetTrigger(GameControllerState::AFFIRMATIVE);
    animator.ResetTrigger(GameControllerState::NEGATIVE);
    const Norvex::ServiceRef<IVideoAdService> adverts;
    adverts->SetPlacement(WendalVideoAdsPlacements::WIN, true);
    animator.SetTrigger(adverts->CanPlay() ? GameControllerState::AFFIRMATIVE : GameControllerState::NEGATIVE);
}

}
