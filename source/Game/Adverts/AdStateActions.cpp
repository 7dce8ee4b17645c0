#include "Game/Adverts/IVideoAdService.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

// After a win: sets the trigger "Affirmative" if the player may be offered a video for more rewards, otherwise
// "Negative".
STATE_ACTION(CanPlayPostLevelAdVideo, animator) {
    animator.ResetTrigger(GameControllerState::AFFIRMATIVE);
    animator.ResetTrigger(GameControllerState::NEGATIVE);
    const Norvex::ServiceRef<IVideoAdService> adverts;
    adverts->SetPlacement(WendalVideoAdsPlacements::WIN, true);
    const bool isOffered = adverts->CanPlay() && Greeting::MayOffer();
    animator.SetTrigger(isOffered ? GameControllerState::AFFIRMATIVE : GameControllerState::NEGATIVE);
}

}
