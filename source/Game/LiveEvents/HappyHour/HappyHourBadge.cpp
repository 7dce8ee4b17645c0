/*
 * Sends a tap on the happy hour badge straight to the store, unless the badges are locked.
 */
#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/HappyHour/HappyHourHelper.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

// A tap opens the store at the sale, instead of the event's popup.
class HappyHourBadge final : public BaseEventBadge {
public:
    void Show() override {
        // While the game controller's animator has the lock set, the tap is dropped, and it isn't
        // repeated when the lock is lifted.
        if (Norvex::ServiceRef<IGameController>()->StateAnimator().GetBool(GameControllerState::BADGE_LOCK))
            return;
        HappyHourHelper::OpenStore();
    }

    static void Describe(TypeDescription<HappyHourBadge> type) { type.Base<BaseEventBadge>(); }
};
DESCRIBED_TYPE(HappyHourBadge, "Tarrowby.HappyHourBadge")

}
