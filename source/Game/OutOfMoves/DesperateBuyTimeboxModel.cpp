/*
 * Defines a timebox model that reads its featured type from the number under IS_FEATURED.
 */
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

TIMEBOX_MODEL(
    DesperateBuyTimeboxModel,
    FeaturedEventType IsFeatured() const override { return FeaturedEventType(Number(IS_FEATURED, 3)); })

}
