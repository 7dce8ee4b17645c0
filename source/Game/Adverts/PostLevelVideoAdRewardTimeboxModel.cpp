/*
 * Sets up the timebox model type through a single macro.
 */
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

TIMEBOX_MODEL(PostLevelVideoAdRewardTimeboxModel)

}
