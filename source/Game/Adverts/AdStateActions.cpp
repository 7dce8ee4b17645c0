#include "Game/Adverts/IVideoAdService.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// Runs for an hour after the player has refused a video.
static constexpr std::string_view REFUSAL = "PostLevelAdRefused";

static bool HasJustRefused() {
    const ServiceRef<Norvex::ITimeboxService> timeboxes;
    return timeboxes && timeboxes->GetEvent(REFUSAL)->IsActive();
}

// After a win: sets the trigger "Affirmative" if the player may be offered a video for more rewards, otherwise
// "Negative".
STATE_ACTION(CanPlayPostLevelAdVideo, animator) {
    animator.ResetTrigger(GameControllerState::AFFIRMATIVE);
    animator.ResetTrigger(GameControllerState::NEGATIVE);
    const ServiceRef<IVideoAdService> adverts;
    adverts->SetPlacement(WendalVideoAdsPlacements::WIN, true);
    const bool isOffered = adverts->CanPlay() && !HasJustRefused() && Greeting::MayOffer();
    animator.SetTrigger(isOffered ? GameControllerState::AFFIRMATIVE : GameControllerState::NEGATIVE);
}

// After the player has refused that video: no other one follows the same level, and none is offered for an hour.
STATE_ACTION(SparePostLevelAd, ) {
    constexpr int64_t hour = 3600;
    VideoAdPlacementWatchedRegistry::Register(WendalVideoAdsPlacements::WIN);
    if (const ServiceRef<Norvex::ITimeboxService> timeboxes; timeboxes)
        timeboxes->AddEvent({std::string(REFUSAL), hour});
}

}
