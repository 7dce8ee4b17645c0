#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/HappyHour/HappyHourPopup.h"
#include "Game/Rewards/UnseenRewards.h"

#include "Engine/LiveEvents/TimeboxModelManager.h"

namespace Tarrowby {

// True if the happy hour runs and the player hasn't been told yet.
RULE_VALIDATOR(HappyHourBeginsValidator, ValidatedEventRule, Norvex::AbstractTimeboxModel &model) {
    return model.IsActiveWithTimeLeft() && !model.State()->Data().Has(HappyHourPopup::SEEN);
}

// False while the reward that has begun the happy hour still waits for its popup. One that only makes a running happy
// hour longer doesn't matter.
RULE_VALIDATOR(HappyHourRewardShownValidator, EventModelRule, Norvex::AbstractTimeboxModel &model) {
    return model.TimeLeft() > 60'000 * int64_t(UnseenRewards::SecretAmount(TimeboxEventType::HAPPY_HOUR));
}

}
