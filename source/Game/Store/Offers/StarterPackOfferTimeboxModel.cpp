/*
 * Defines the starter pack's timebox model, which a player of unknown age can still see as active,
 * unlike one known to be under age.
 */
#include "Game/Accounts/IAgeGateService.h"
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

TIMEBOX_MODEL(
    StarterPackOfferTimeboxModel,
    FeaturedEventType IsFeatured() const override { return FeaturedEventType(Number(IS_FEATURED, 2)); } bool IsActive()
        const override { return BaseTimeboxModel::IsActive() && !IAgeGateService::IsKnownToBeUnderAge(); })

}
