#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/HappyHour/HappyHourPopup.h"

#include "Engine/LiveEvents/TimeboxModelManager.h"

namespace Tarrowby {

// True if the happy hour runs and the player hasn't been told yet.
RULE_VALIDATOR(HappyHourBeginsValidator, ValidatedEventRule, Norvex::AbstractTimeboxModel &model) {
    return model.IsActiveWithTimeLeft() && !model.State()->Data().Has(HappyHourPopup::SEEN);
}

}
