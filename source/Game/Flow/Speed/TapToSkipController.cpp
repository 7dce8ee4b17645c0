/*
 * Handles a tap during the celebration of a win and clears up after it. A tap either dispatches
 * the event that ends the show or raises the time scale, depending on ShouldSkipFlow. The win and
 * the end of unloading both lead to ResetAnimationSpeed, so a raised scale doesn't last into the
 * next level.
 */
#include "Game/Flow/Speed/TapToSkipController.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "Game/Player/ILevelProgression.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Returns a reference to one flag for the whole process, so callers switch the reset off by
// assigning to it. It starts as true.
bool &TapToSkipController::EnableResetSpeed() {
    static constinit ProcessWide<bool> isEnabled([] { return std::make_unique<bool>(true); });
    return isEnabled.Get();
}

TapToSkipController::TapToSkipController() {
    const auto events = Services::Event();
    events->AddEventHandler<TapToSkip>(this, &TapToSkipController::OnTapToSkip);
    events->AddEventHandler<MatchGame::LevelWinEvent>(this, &TapToSkipController::ResetAnimationSpeed);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &TapToSkipController::ResetAnimationSpeed);
}

// Decided anew at each call. Without a level progression service the answer is false, so a tap
// speeds up the show.
bool TapToSkipController::ShouldSkipFlow() {
    const ServiceRef<ILevelProgressionManager> world;
    return world && world->Type() != WorldType::TIER_CHALLENGE &&
           Services::Config()->Get<WendalSmallFeatureConfig>()->tapToSkipLevelWinFlow;
}

void TapToSkipController::SkipWinLevelFlow() { Services::Event()->Dispatch<SkipLevelWinFlow>(); }

// Replaces the time scale instead of multiplying it, so the show runs at 5 whatever the player has
// chosen.
void TapToSkipController::FastForwardWinLevelFlow() { FrameTime::SetScale(ActiveSpeed); }

void TapToSkipController::OnTapToSkip() {
    if (ShouldSkipFlow())
        SkipWinLevelFlow();
    else
        FastForwardWinLevelFlow();
}

void TapToSkipController::ResetAnimationSpeed() {
    // Where taps skip the show, they leave the time scale alone, so there is nothing to take back.
    if (ShouldSkipFlow() || !EnableResetSpeed())
        return;
    // Goes back to the player's own speed, not simply to 1, which only serves when there is no
    // controller.
    if (const ServiceRef<AnimationSpeedController> speed; speed)
        speed->ReApply();
    else
        FrameTime::SetScale(1);
}

void TapToSkipController::Describe(TypeDescription<TapToSkipController> type) { type.Constructor<>(); }
DESCRIBED_TYPE(TapToSkipController, "Tarrowby.TapToSkipController")

}
