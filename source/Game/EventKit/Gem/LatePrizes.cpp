#include "Game/EventKit/Gem/LatePrizes.h"

#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Map/IMapPages.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// He is greeted, guided, or still looking at what another event has paid.
static bool IsMapBusy() {
    const ServiceRef<UnaskedPopups> greeting;
    const ServiceRef<Norvex::ITutorialManager> tutorials;
    const ServiceRef<Norvex::IPopupService> popups;
    const auto popup = popups ? popups->CurrentPopupConfig() : nullptr;
    return (greeting && greeting->areComing) || (tutorials && tutorials->IsRunning()) ||
           (popup && popup->type == CanvasViewType::UNCLAIMED_REWARDS);
}

static Routine ShowAtRest() {
    // Whoever pays may have more to pay.
    co_await NextFrame();
    // An event that shows its prizes itself has the first say until it is gone.
    for (int seconds = 0; seconds < 10; ++seconds) {
        co_await WaitWhile(IsMapBusy);
        // In its own world, an event shows what it pays.
        if (!IsOnMainline() || !IMapPages::IsPlayerStillAtTheMap())
            co_return;
        const auto prizes = std::make_shared<UnclaimedRewardsPopupConfig>();
        if (!prizes->Rewards().empty()) {
            Services::Popup()->DisplayImmediate(prizes);
            co_return;
        }
        co_await WaitForSeconds(1);
    }
}

void LatePrizes::Show() { Services::Async()->StartRoutine(ShowAtRest()); }

}
