#include "Game/EventKit/Gem/LatePrizes.h"

#include "Game/Map/IMapPages.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static bool IsPlayerGreeted() {
    const ServiceRef<UnaskedPopups> greeting;
    return greeting && greeting->areComing;
}

static Routine ShowAtRest() {
    // An event that shows its prizes itself has the first say until it is gone.
    for (int seconds = 0; seconds < 10; ++seconds) {
        co_await WaitWhile(IsPlayerGreeted);
        if (!IMapPages::IsPlayerStillAtTheMap())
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
