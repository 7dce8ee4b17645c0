/*
 * Brings the player into the challenge, loading its screen on the first visit. Show sends the
 * enter trigger and then calls Open, either directly or when the canvas has loaded. Open marks the
 * screen as loaded and switches the levels to the challenge's world.
 */
#include "Game/LiveEvents/TallCake/TierChallengeFeature.h"

#include "Game/EventKit/EventValidators.h"
#include "Game/Flow/IGameController.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/UIService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

TierChallengeFeature *TierChallengeFeature::FindReady() {
    return IsFeatureReady(&Type::Of<TierChallengeFeature>())
               ? ServiceRef<FeatureService>()->GetFeature<TierChallengeFeature>()
               : nullptr;
}

void TierChallengeFeature::Show() {
    // While the first load is under way, further calls are dropped, so neither the trigger nor the
    // load is repeated.
    if (isCanvasLoading)
        return;
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::ENTER_TIER_CHALLENGE);
    if (isCanvasLoaded)
        return Open();
    // Set before the request, because Open clears it; a callback that came at once would otherwise
    // leave it stuck at true.
    isCanvasLoading = true;
    ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(CanvasViewType::TIER_CHALLENGE_CANVAS,
                                                         {this, [this](CanvasView *) { Open(); }});
}

void TierChallengeFeature::Open() {
    isCanvasLoading = false;
    isCanvasLoaded = true;
    ServiceRef<IGameController>()->StateAnimator().SetBool(GameControllerState::IS_IN_TIER_CHALLENGE, true);
    ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->SwitchModel(WorldType::TIER_CHALLENGE, false, true);
}

void TierChallengeFeature::Describe(TypeDescription<TierChallengeFeature> type) { type.Interface<IFeature>(); }
DESCRIBED_TYPE(TierChallengeFeature, "Tarrowby.TierChallengeFeature")

}
